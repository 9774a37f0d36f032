// What can't be saved. The log hears of every fault, the player in the lobby of the first that touches the progress.
#pragma once

#include "core/app_services.h"
#include "engine/event.h"

class SavingFaults : public Tracked {
public:
    explicit SavingFaults(IApplicationActions& applicationActions);

private:
    void update(float);
    enum class Warning { NONE, DUE, GIVEN } warning = Warning::NONE;
};
