#include "app/registration.h"
#include "app/absent.h"
#include "app/bound_gallery.h"
#include "app/gallery.h"
#include "app/services_initializer.h"
#include "core/session.h"
#include "engine/templates.h"

void registerGame() {
    registerComponent<Gallery>("Gallery");
    registerComponent<BoundGallery>("BoundGallery");
    registerEngine();
    registerCore();
    registerBoardModel();
    absent::registerBoardCommands();
    registerBoardMatching();
    registerBoardEngine();
    registerBoardSpecials();
    registerBoardRefill();
    registerBoardView();
    registerBoardBoosters();
    registerUiBinding();
    registerUiPopups();
    registerUiLevel();
    GameSession::beginRun();
    GameSession::newServicesInitializer = [] { return std::make_unique<ServicesInitializer>(); };
}
