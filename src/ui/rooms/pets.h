// The pets that live in the rooms.
#pragma once

#include "engine/widgets.h"

class PetController : public Component { // speaks in a bubble, on the side where the room has more space
public:
    static void describe(Description<PetController>& d);
    Ref<Object> textLeft, textRight; // the bubbles
    std::vector<std::string> lines;  // what it may say of its own accord

    void showDilog(std::string_view text);
    void hideDilog();
    void speak(); // one of its lines, for a while
    void say(std::string_view line);

private:
    Routine speakFor(float duration);
    Running speaking;
    std::size_t lastLine = 0;
};

class SmartInteractComponent : public Component { // a pet and the things around it move together
public:
    static void describe(Description<SmartInteractComponent>& d);
    Ref<Animator> petAnimator;
    std::vector<Ref<Animator>> assetAnimators;
    std::string petParametrName;
    std::vector<std::string> assetParametrNames; // one for each of these animators
    bool interact = false;                       // from a control or a clip; answered once
    void startInteraction() { interact = true; }

protected:
    void update(float) override;
};
