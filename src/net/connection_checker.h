#pragma once

#include "core/server_services.h"
#include "engine/object.h"

// Asks one host over and over whether it is there.
class ConnectionChecker : public Component, public IConnectionChecker {
protected:
    void created() override;
    void started() override;

private:
    Routine testConnection();
    Routine checkConnection();

    std::string hostToPing;
    int currentPing = 0, answeredPing = 0; // an answer that comes too late counts for nothing
};
