/*
 * Fills the registries that scenes, templates and commands rely on, then prepares the session's
 * start. It must run before a session is created.
 */
#include "app/registration.h"
#include "app/gallery/bound_gallery.h"
#include "app/gallery/gallery.h"
#include "app/gallery/player_gallery.h"
#include "app/services_initializer.h"
#include "board/command.h"
#include "core/session.h"
#include "engine/templates.h"

void registerGame() {
    registerComponent<Gallery>("Gallery");
    registerComponent<BoundGallery>("BoundGallery");
    registerComponent<PlayerGallery>("PlayerGallery");
    registerEngine();
    registerCore();
    registerBoardMatching();
    registerBoardEngine();
    registerBoardSpecials();
    registerBoardObstacles();
    registerBoardRefill();
    registerBoardView();
    registerBoardBoosters();
    // Stands behind the board's functions, because they register the commands that are checked
    // here.
    checkCommandsAreRegistered();
    registerUiBinding();
    registerUiPopups();
    registerUiWallet();
    registerUiLevel();
    registerUiTutorials();
    registerUiDebug();
    registerUiLobby();
    registerUiRooms();
    registerGroups();
    registerShop();
    GameSession::beginRun();
    // Only stores the factory; no service is started yet.
    GameSession::newServicesInitializer = [] { return std::make_unique<ServicesInitializer>(); };
}
