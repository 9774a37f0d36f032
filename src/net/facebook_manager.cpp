/*
 * Passes the game's wishes to the engine's social service and logs the outcome. The callbacks of
 * init and login run after success and failure alike and carry no result, so callers have to ask
 * isLoggedIn afterwards.
 */
#include "net/facebook_manager.h"
#include "engine/services.h"
#include "engine/text.h"

void FacebookManager::init(std::function<void()> initCallback) {
    // A repeated init just reports the activation and calls back before it returns.
    if (engine().social.isInitialised()) {
        engine().social.reportActivation();
        return initCallback();
    }
    const auto onInitialised = [initCallback = std::move(initCallback)] {
        if (engine().social.isInitialised()) {
            engine().social.reportActivation();
            engine().log.info("Initialize the Facebook SDK");
        } else
            engine().log.info("Failed to Initialize the Facebook SDK");
        initCallback();
    };
    // While the service covers the game, the clock's scale is 0, so time that follows it stands
    // still until the game is shown again.
    engine().social.initialise(onInitialised, [](bool isGameShown) { engine().clock.scale = isGameShown ? 1 : 0; });
}

bool FacebookManager::isLoggedIn() const { return engine().social.isLoggedIn(); }

void FacebookManager::login(std::function<void()> callback) {
    engine().social.login({"public_profile"}, [callback = std::move(callback)] {
        if (engine().social.isLoggedIn()) {
            engine().log.info(engine().social.userId());
            for (const std::string& permission : engine().social.permissions()) engine().log.info(permission);
        } else
            engine().log.info("User cancelled login");
        callback();
    });
}

void FacebookManager::logout() { engine().social.logout(); }
// Empty while nobody is logged in; ProgressUploader sends it only where it equals the linked
// account.
std::string FacebookManager::getFacebookAppScopedUserID() const { return isLoggedIn() ? engine().social.userId() : ""; }

// The request asks for at most 100 friends.
void FacebookManager::getFacebookUserName(std::function<void(const std::map<std::string, std::string>&)> callback) {
    engine().social.request("/me?fields=id,first_name,last_name,friends.limit(100).fields(first_name,last_name,id)",
                            std::move(callback));
}
