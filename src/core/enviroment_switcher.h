#pragma once

#include "core/application_constants.h"
#include "engine/object.h"

#include <string>

template <class T> class Description;

// Hides its object in all environments but those it names, as "DEV LOCAL".
class EnviromentSwitcher : public Component {
public:
    std::string enabledFor;
    static void describe(Description<EnviromentSwitcher>& description);

protected:
    void started() override;
};
