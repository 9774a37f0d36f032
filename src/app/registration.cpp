#include "app/registration.h"
#include "app/services_initializer.h"
#include "core/session.h"

void registerGame() {
    registerEngine();
    registerCore();
    GameSession::newServicesInitializer = [] { return std::make_unique<ServicesInitializer>(); };
}
