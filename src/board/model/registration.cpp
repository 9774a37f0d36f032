/*
 * Registers the board's components under text names; the strings are separate from the classes, so
 * renaming a class leaves its registered name as it was.
 */
#include "app/registration.h"

#include "board/model/cell_view.h"
#include "board/model/entity_view.h"
#include "board/model/obstacle_views.h"
#include "engine/templates.h"

void registerBoardModel() {
    registerComponent<CellView>("CellView");
    registerComponent<EntityView>("EntityView");
    registerComponent<PieComponent>("PieComponent");
    registerComponent<BasketComponent>("BasketComponent");
    registerComponent<ColoredBoxComponent>("ColoredBoxComponent");
    registerComponent<HiddenStatueComponent>("HiddenStatueComponent");
}
