/*
 * Declares the social login behind an interface; it has no fields, so what it reports comes from
 * the engine's service at each call.
 */
#pragma once

#include "core/server_services.h"
#include "engine/ref.h"

class FacebookManager : public IFacebookManager { // the player's account at a social network
public:
    void init(std::function<void()> initCallback) override;
    bool isLoggedIn() const override;
    void login(std::function<void()> callback) override;
    void logout() override;
    std::string getFacebookAppScopedUserID() const override;
    void getFacebookUserName(std::function<void(const std::map<std::string, std::string>&)> callback) override;
};
