// Starts the game's services in four stages. Each begins when what the one before has asked for is answered; without a
// connection that is at once, even inside the asking call.
#pragma once

#include "core/session.h"

class ServicesInitializer : public IServicesInitializer, public Tracked {
public:
    void initServices(IServiceLocator& serviceLocator) override;

private:
    void onConfigsAnswered();
    Routine endWaitForSocialLogin();
    void onSocialLoginReady();
    void onAuthComplete();
};
