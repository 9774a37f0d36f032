/*
 * Ties ten component classes of the board's view to their names in text, in one call.
 */
#include "app/registration.h"

#include "board/view/animation_trigger_sender.h"
#include "board/view/cell_view.h"
#include "board/view/entity_view.h"
#include "board/view/hint_outline.h"
#include "board/view/obstacle_views.h"
#include "board/view/toucher.h"
#include "board/view/trail_effect.h"
#include "engine/templates.h"

// The text is written out by hand next to each type, so renaming a class leaves its registered
// name as it was, and a new component needs a line of its own.
void registerBoardView() {
    registerComponent<CellView>("CellView");
    registerComponent<EntityView>("EntityView");
    registerComponent<PieComponent>("PieComponent");
    registerComponent<BasketComponent>("BasketComponent");
    registerComponent<ColoredBoxComponent>("ColoredBoxComponent");
    registerComponent<HiddenStatueComponent>("HiddenStatueComponent");
    registerComponent<AnimationTriggerSender>("AnimationTriggerSender");
    registerComponent<TrailEffect>("TrailEffect");
    registerComponent<Toucher>("Toucher");
    registerComponent<HintOutlineComponent>("HintOutlineComponent");
}
