#include "core/enviroment_switcher.h"
#include "engine/names.h"
#include "engine/templates.h"

#include <sstream>

void EnviromentSwitcher::describe(Description<EnviromentSwitcher>& description) {
    description.field("enabledFor", &EnviromentSwitcher::enabledFor);
}

void EnviromentSwitcher::started() {
    std::istringstream names(enabledFor);
    for (std::string name; names >> name;)
        if (name == nameOf(ApplicationConstants::ENV)) return;
    object().setActive(false);
}
