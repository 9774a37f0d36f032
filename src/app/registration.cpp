#include "app/registration.h"
#include "app/absent.h"
#include "app/services_initializer.h"
#include "core/session.h"

void registerGame() {
    registerEngine();
    registerCore();
    registerBoardModel();
    absent::registerBoardCommands();
    registerBoardMatching();
    registerBoardEngine();
    registerBoardRefill();
    GameSession::beginRun();
    GameSession::newServicesInitializer = [] { return std::make_unique<ServicesInitializer>(); };
}
