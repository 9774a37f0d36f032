// Starts the game's services in four stages. Each begins when what the one before has asked for is answered; without a
// connection that is at once, even inside the asking call.
#pragma once

#include "core/session.h"

#include <memory>

class EmbeddedConfigProvider;

class ServicesInitializer : public IServicesInitializer, public Tracked {
public:
    void initServices(IServiceLocator& serviceLocator) override;

private:
    void onConfigsAnswered();
    void onSocialLoginReady();
    void onAuthComplete();

    void registerConfigManager();
    void registerProfile();
    void registerLevels();
    void startLevelDownload();

    template <class I, class Make> void registerIfAbsent(Make make) {
        if (!locator->hasService<I>()) locator->registerService<I>(make());
    }
    template <class I, class C> void registerComponentIfAbsent() { // it lives on the session's object
        if (!locator->hasService<I>()) locator->registerService<I>(&GameSession::Instance()->object().template add<C>());
    }

    IServiceLocator* locator = nullptr;
};
