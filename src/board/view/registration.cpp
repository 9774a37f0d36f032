#include "app/registration.h"

#include "board/view/animation_trigger_sender.h"
#include "board/view/hint_outline.h"
#include "board/view/trail_effect.h"
#include "engine/templates.h"

void registerBoardView() {
    registerComponent<AnimationTriggerSender>("AnimationTriggerSender");
    registerComponent<TrailEffect>("TrailEffect");
    registerComponent<HintOutlineComponent>("HintOutlineComponent");
}
