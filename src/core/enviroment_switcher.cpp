/*
 * Switches its object off at the start unless ENV is listed; an empty list hides it everywhere.
 */
#include "core/enviroment_switcher.h"
#include "engine/templates.h"

#include <algorithm>

void EnviromentSwitcher::describe(Description<EnviromentSwitcher>& description) {
    description.fields<&EnviromentSwitcher::enabledFor>();
}

void EnviromentSwitcher::started() {
    if (std::ranges::find(enabledFor, ApplicationConstants::ENV) == enabledFor.end()) object().setActive(false);
}
