#pragma once

#include "core/application_constants.h"
#include "engine/object.h"

#include <vector>

template <class T> class Description;

// Hides its object in all environments but these.
class EnviromentSwitcher : public Component {
public:
    std::vector<Environment> enabledFor;
    static void describe(Description<EnviromentSwitcher>& description);

protected:
    void started() override;
};
