/*
 * Brings up the session's services as a chain of callbacks: initServices() asks for the configs,
 * their answer leads to the social login, and that leads to signing in. A timer runs beside the
 * social login so that a silent network can't hold up the start; isReady decides which of the two
 * goes on.
 */
#include "app/services_initializer.h"
#include "app/start_up.h"
#include "core/app_services.h"
#include "core/server_services.h"

void ServicesInitializer::initServices(IServiceLocator& locator) {
    GameSession& session = *GameSession::Instance();
    startUp::core();
    startUp::binding();
    startUp::wallet();
    startUp::offersService();
    startUp::serverLink();
    startUp::tracking();
    startUp::rooms();
    // Added before the configs are asked for, as the answer may come inside that call.
    session.OnConfigsReadyToUse.add(this, [&session] { session.areConfigsReady = true; });
    if (!locator.hasService<IConfigProvider>()) startUp::configManager([this] { onConfigsAnswered(); });
    startUp::boardStatistics();
    startUp::groupQuests();

    session.OnInitComponents();
    session.areComponentsInitialized = true;
}

void ServicesInitializer::onConfigsAnswered() {
    startUp::profile();
    startUp::account();
    startUp::livesShop();
    service<IFacebookManager>().init([this] { onSocialLoginReady(); });
    GameSession& session = *GameSession::Instance();
    // If init() has answered at once, isReady is already set and no timer is needed.
    if (!session.isReady) session.start(endWaitForSocialLogin());
}

Routine ServicesInitializer::endWaitForSocialLogin() {
    // With a patience of 10 seconds the social login gets 5.
    co_await seconds(GameSession::Instance()->getPatience() / 2); // the rest is for the sign-in
    onSocialLoginReady();
}

void ServicesInitializer::onSocialLoginReady() {
    // The first caller sets the flag and passes. Without it the second would add another listener
    // and sign in again.
    if (std::exchange(GameSession::Instance()->isReady, true)) return; // an answer that comes late, or again
    // The listener must be there before startAuth(), which may answer at once.
    service<IClientServerAPI>().onAuthComplete.add(this, [this](const std::string&) { onAuthComplete(); });
    service<IClientServerAPI>().startAuth();
}

void ServicesInitializer::onAuthComplete() {
    startUp::currentPlayer();
    startUp::shopCatalogue();
    startUp::levelStorage();
    startUp::levelProgression();
    startUp::levelDownload();
    startUp::levelLoading();
    startUp::boosterLocks();
    startUp::offersParameters();
    startUp::walletBar();
    startUp::rewards();
    startUp::offerAvailability();
    startUp::inbox();

    // Told only after the services above are registered, so that listeners can use them.
    GameSession::Instance()->OnAuthProcessComplete();
    GameSession::Instance()->checkInstallEventTriggerPoint();
    GameSession::Instance()->checkMandatoryUpdate();
}
