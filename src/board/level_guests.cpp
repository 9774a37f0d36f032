/*
 * Finds the running tutorial step afresh at each call and keeps no pointer in between.
 */
#include "board/level_guests.h"

#include "engine/object.h"

const ITutorialStep* currentTutorialStep() {
    const Object* found = scene::find("TutorialManager");
    const auto* tutorials = found ? found->get<ITutorialManager>() : nullptr;
    return tutorials ? tutorials->getCurrentTutorialStep() : nullptr;
}
