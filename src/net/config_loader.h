/*
 * Describes the getConfigs command, whose answer stays raw JSON until it is checked, and the
 * loader that keeps a completion for each call until a reply or its own failure settles it.
 */
#pragma once

#include "core/config_provider.h"
#include "engine/ref.h"
#include "net/server_command.h"

struct GetConfigsCommand {
    static constexpr std::string_view name = "getConfigs";
    struct ConfigNameAndVersion {
        std::string name;
        int version = 0;
        template <class J> void json(J& j) { j("name", name), j("version", version); }
    };
    struct Data {
        RawJson rawConfigs; // whole documents
        template <class J> void json(J& j) { j("configs", rawConfigs); }
    };
    using Response = ServerResponse<Data>;

    std::vector<ConfigNameAndVersion> configs; // what the game holds
    template <class J> void json(J& j) { j("configs", configs); }
};

class ConfigLoader : public IConfigLoader, public Tracked {
public:
    void loadConfigs(IConfigProvider& configProvider, Completion onComplete) override;

private:
    using Requests = std::map<int, Completion>; // by their number
    // Response and completions are passed by value because the routine outlives the callback that
    // starts it. The provider is merely pointed to.
    static Routine useOnceNothingIsOpen(GetConfigsCommand::Response response, Requests answered, IConfigProvider* configProvider);
    static std::optional<std::string> parseConfigs(const GetConfigsCommand::Response& response, IConfigProvider& configProvider);

    Requests pending; // the first reply answers all of them
    // Raised before use, so the first request is number 1.
    int lastRequest = 0;
};
