// Lets buttons and clips of scenes and templates speak to the animator beside it.
#pragma once

#include "engine/object.h"

#include <string>

template <class T> class Description;

class AnimationTriggerSender : public Component {
public:
    void sendTrigger(const std::string& name);
    void setActive(bool isActive); // its whole object

    static void describe(Description<AnimationTriggerSender>& description);
};
