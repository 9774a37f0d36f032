/*
 * Runs the start of the game up to the lobby, in two routines that both wait for the sign-in to
 * end. The first fills the root model and then moves the preloader on; the second, begun through
 * loadMapScene(), loads the transition scene. The bar beside them shares no state with them: it
 * reads the session's flags anew each frame.
 */
#include "ui/lobby/root_scene.h"

#include "core/application_constants.h"
#include "core/build_settings.h"
#include "core/profile_services.h"
#include "core/server_services.h"
#include "core/session.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "ui/binding/data_bind_context.h"

#include <algorithm>

static bool isPlayerKnown() { return GameSession::Instance()->isAuthProcessComplete(); }

void RootScene::describe(Description<RootScene>& d) {
    d.fields<&RootScene::uiRoot, &RootScene::buttonFB>().operations<&RootScene::loadMapScene, &RootScene::facebookLogin>();
}

Routine RootScene::greetPlayer() {
    DataBindContext& model = service<IModel>().getRootContext();
    model.setUIRoot(uiRoot.get());
    model.set("productName", std::string(ApplicationConstants::PRODUCT_NAME));
    model.notifyAll();
    co_await until(isPlayerKnown);

    engine().crashReports.start(Env::CRASH_REPORT_PROJECT, "", ""); // nobody learns who the player is
    service<ISceneDataManager>().currentScene = Scenes::Lobby;
    checkFBButtonStatus();

    co_await until([] { return GameSession::Instance()->areConfigsReady; });
    model.set("preloader", "next"); // the picture goes, and then calls loadMapScene
}

// It waits for the player itself, so loadMapScene() may be called at any time. When an update is
// due it ends without loading a scene, and this one stays.
Routine RootScene::loadTransitionScene() {
    co_await until(isPlayerKnown);
    if (service<IApplicationUpdateChecker>().needToUpdate()) co_return;
    service<ILevelLoader>().load(service<ILevelProgression>().getCurrentLevelId()); // so that it is there when it is asked for
    service<ISceneDataManager>().LoadScene(Scenes::TransitionScene);
}

void RootScene::facebookLogin() {
    // The answer may come after the scene has gone, so the callback holds a Ref and tests it
    // before use.
    GameSession::Instance()->loginToFacebook([self = Ref(this)] {
        if (self) self->checkFBButtonStatus();
    });
}

void RootScene::checkFBButtonStatus() {
    if (buttonFB) buttonFB->object().setActive(!GameSession::Instance()->isLoggedToFacebook());
}

void PreloaderBar::describe(Description<PreloaderBar>& d) { d.fields<&PreloaderBar::fill>(); }

void PreloaderBar::update(float seconds) {
    constexpr float SHARES_A_SECOND = 5; // all of it in 0.2 s
    constexpr float FOR_SERVICES = .2f, FOR_DOCUMENTS = .2f, FOR_SIGN_IN = .3f, FOR_LEVELS = .3f;
    const GameSession& session = *GameSession::Instance();
    const IServiceLocator& services = *GameSession::getServiceLocator();
    // The flags count as 0 or 1: services and documents ready but no sign-in yet gives .2 + .2 =
    // .4. The four shares add up to 1.
    float reached = session.areComponentsInitialized * FOR_SERVICES + session.isReady * FOR_DOCUMENTS +
                    session.isAuthProcessComplete() * FOR_SIGN_IN;
    if (session.areConfigsReady)
        reached += FOR_LEVELS;
    else if (services.hasService<ILevelsDownloader>())
        reached += static_cast<float>(service<ILevelsDownloader>().loadPercent()) * FOR_LEVELS;
    // The fill climbs by at most 5 * seconds: in a frame of 0.02 s from .2 to .3, even if .7 is
    // reached. A lower target is taken at once.
    fill->filled = std::min(reached, fill->filled + SHARES_A_SECOND * seconds);
}
