/*
 * Tells the server which configs and versions the game holds, and puts the newer ones it sends
 * back in their place. loadConfigs files a completion under a number and sends the command; a
 * reply collects the completions on file and starts a routine that waits for popups to close,
 * applies the configs and then calls them. A failed request ends just its own completion. The
 * provider is used after the wait, so it must live that long.
 */
#include "net/config_loader.h"
#include "core/screen_popups.h"
#include "engine/names.h"
#include "engine/services.h"

namespace {

// Equal versions keep the local config: with 5 held, a remote 5 is ignored and a remote 6 is
// taken.
void useIfNewer(std::shared_ptr<const BaseConfig> config, IConfigProvider& configProvider) {
    if (configProvider.hasConfig(config->name) && configProvider.getConfigVersion(config->name) >= config->version)
        return engine().log.info(
            concat("[ConfigLoader] selected local config ", config->name, " because local version is greater or equal"));
    engine().log.info(
        concat("[ConfigLoader] replaced local config ", config->name, " by remote config with version : ", config->version));
    // Moved last, as the log line above still reads the config.
    configProvider.setConfig(std::move(config));
}

}

void ConfigLoader::loadConfigs(IConfigProvider& configProvider, Completion onComplete) {
    const int request = ++lastRequest;
    // Filed before sending, because a command can fail at once and the error callback looks for it
    // here.
    pending[request] = std::move(onComplete);

    GetConfigsCommand command;
    for (const auto& config : configProvider.getConfigList()) command.configs.push_back({config->name, config->version});
    sendCommand(
        command, *this,
        [this, &configProvider](const GetConfigsCommand::Response& response) {
            // Emptying the list gives each completion to one reply. If requests 1 and 2 are
            // pending, the first reply answers both, and the later one still brings its configs
            // but calls nobody.
            GameSession::Instance()->start(useOnceNothingIsOpen(response, std::exchange(pending, {}), &configProvider));
        },
        [this, request](const std::string& error) {
            engine().log.info(concat("[ConfigLoader] load configs failed with error : ", error)); // offline is no fault
            // Nothing is found if an earlier reply has already taken this request, so its
            // completion isn't called twice.
            if (const auto own = pending.extract(request)) own.mapped()(std::nullopt);
        });
}

// What a popup shows stays true while it is open: no price changes under the finger.
Routine ConfigLoader::useOnceNothingIsOpen(GetConfigsCommand::Response response, Requests answered,
                                           IConfigProvider* configProvider) {
    const GameSession& session = *GameSession::Instance();
    const auto isAnyOpen = [&] { return session.getPopupManager() && session.getPopupManager()->isAnyOpen(); };
    while (session.isAuthProcessComplete() && isAnyOpen()) co_await nextFrame(); // the start waits for nobody
    // Parsed after the wait, so versions are compared with what the provider holds now.
    const auto rawConfigs = parseConfigs(response, *configProvider);
    if (rawConfigs) configProvider->onUpdated(); // even where the reply before this one has answered all requests
    for (const auto& [request, completion] : answered) completion(rawConfigs);
}

std::optional<std::string> ConfigLoader::parseConfigs(const GetConfigsCommand::Response& response,
                                                      IConfigProvider& configProvider) {
    if (response.status_code != StatusCode::SUCCESS) {
        engine().log.error(concat("[ConfigLoader] can't load remote configs. Status code : ", nameOf(response.status_code)));
        return std::nullopt;
    }
    const std::string& rawConfigs = response.data->rawConfigs.text;
    if (rawConfigs.empty()) return std::nullopt;

    const JsonDocument document(rawConfigs);
    // The whole list is checked before its first config is used, so a malformed one changes
    // nothing.
    bool isReadable = document.root().kind() == JsonKind::LIST;
    for (const JsonValue& config : document.root())
        isReadable &= config.kind() == JsonKind::RECORD || config.kind() == JsonKind::NONE;
    if (!isReadable) {
        engine().log.error("[ConfigLoader] can't load remote configs. Their list is unreadable");
        return std::nullopt;
    }
    for (const JsonValue& config : document.root())
        if (auto read = readConfig(config.source())) useIfNewer(std::move(read), configProvider);
    // The raw text is returned even if no config in it was newer.
    return rawConfigs;
}
