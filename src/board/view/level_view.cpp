/*
 * Builds the object tree of a board from its model and passes what the cells' touchers and
 * boosters report on to its own events. The constructor makes the cells, then borders and shades,
 * and at last scales and places the root for the screen. From then on the root stays where it is:
 * a new window size changes the camera alone. The tree starts inactive, and changeGameRootState
 * shows it and begins the entrance.
 */
#include "board/view/level_view.h"

#include "board/level_guests.h"
#include "board/model/entity_pool.h"
#include "board/view/board_entrance.h"
#include "board/view/borders_helper.h"
#include "board/view/cell_view.h"
#include "board/view/entity_view.h"
#include "board/view/level_view_positioning.h"
#include "board/view/modifier_view.h"
#include "board/view/toucher.h"
#include "core/sound_manager.h"
#include "engine/drawing.h"
#include "engine/services.h"
#include "engine/templates.h"

#include <algorithm>

namespace {
constexpr float PITCH = 1;
}

LevelView::LevelView(LevelModel& levelModel) : model(levelModel), root(&Object::create("LevelView")) {
    root->setActive(false);
    root->add<Fade>();
    root->add<BoardEntrance>().setEnabled(false);
    for (Cell* cell : model.getAllCells()) createFieldCell(*cell);
    // Borders get a pass of their own, after all cells have their objects.
    const BordersHelper borders;
    for (const Cell* cell : model.getAllCells()) borders.addBorders(*cell);
    shadeHoles();
    setupLevelViewSizeAndPosiiton();
    engine().device.resized.add(this, &LevelView::fitNewWindow);
}

LevelView::~LevelView() {
    // The scene may have destroyed the tree before, and then root is empty.
    if (root) root->destroyNow();
}

void LevelView::createFieldCell(Cell& cell) {
    const auto [x, y] = cell.positionInModel;
    Object* object = instantiate("Prefabs/GameScene/Cells/Cell", root.get());
    // Without the template a bare object takes its place, so the cell can still hold a piece and
    // be touched.
    if (!object) object = &Object::create("Cell", root.get());
    object->setName("Cell_" + std::to_string(x) + "_" + std::to_string(y));
    object->setLocalPosition(placeOf(cell.positionInModel));
    object->setLocalScale({1, 1, 1});
    if (auto* view = object->get<CellView>()) view->show(cell);
    if (cell.entity) model.entityCreator->place(*cell.entity, cell);

    // A collider from the template keeps its own size; one added here covers the full pitch, which
    // leaves no gap between neighbours.
    if (!object->get<Collider>()) object->add<Collider>().size = {PITCH, PITCH};
    Toucher& toucher = object->add<Toucher>();
    toucher.cell = &cell;
    toucher.touchEvent.add(this, [this](Cell& touched, GridPosition direction) { cellWasTouched(touched, direction); });
    toucher.wasPressed.add(this, [this](const Cell& pressed) { cellWasPressed(pressed); });
    toucher.canBeMoved.add(this, [this](const Cell& touched) { return canBeMoved(touched); });
    // While a booster is selected, the ordinary touches of this cell are off. The listener is
    // registered under the toucher, not under this view.
    inGameBoosterChangeState.add(&toucher,
                                 [&toucher](InGameBoosterTypes, bool isSelected) { toucher.isTouchEnabled = !isSelected; });
    cell.sendForInGameBoosterUseCommnand.add(
        this, [this](InGameBoosterTypes type, Cell& target) { sendForInGameBoosterUseCommand(type, target); });
}

// A hole of one cell would show a framed bit of the room, which looks like something to collect.
void LevelView::shadeHoles() {
    for (int x = 0; x < model.levelSize.x; ++x)
        for (int y = 0; y < model.levelSize.y; ++y) {
            const GridPosition hole{x, y};
            // At the rim this asks for places outside the grid, for which getCell has to return
            // null. A missing cell at the rim therefore counts as open and gets no shade.
            const auto isCell = [&](Directions side) { return model.getCell(hole + step(side)) != nullptr; };
            if (model.getCell(hole) || !std::ranges::all_of(WALL_ORDER, isCell)) continue;
            if (Object* shade = instantiate("Prefabs/GameScene/Cells/Hole", root.get())) shade->setLocalPosition(placeOf(hole));
        }
}

void LevelView::setupLevelViewSizeAndPosiiton() {
    const auto fit = LevelViewPositioning::calculate(model, PITCH);
    root->setLocalScale({fit.scale, fit.scale, 1});
    root->setPosition(fit.position);
}

// Pieces may be on their way to places in the world: the board stays there, and the camera moves.
void LevelView::fitNewWindow() {
    const auto fit = LevelViewPositioning::calculate(model, PITCH);
    Camera* camera = Camera::main();
    if (!camera || !root) return;
    // The camera steps back by as much as the board is too large. With the root at scale 1.05 and
    // a new fit of 0.7 this is 1.5, and the camera's size goes from 5 to 7.5. It can't pile up
    // over several resizes, since calculate has just reset the camera.
    const float distance = root->localScale().x / fit.scale;
    camera->size *= distance;
    // Seen through the enlarged camera, the root then appears at fit.position, as if it had been
    // moved there.
    camera->object().setPosition(root->position() - fit.position * distance);
}

Vec3 LevelView::placeOf(GridPosition position) const {
    return calculateInitialPoint(PITCH, model.levelSize.x, model.levelSize.y) + toWorld(position) * PITCH;
}

void LevelView::changeGameRootState(bool isActive) {
    root->setActive(isActive);
    if (!isActive) return;
    SoundManager::play(UISoundKeys::LEVEL_START);
    // The entrance begins after the root is active, and anew at each call that shows the board.
    root->get<BoardEntrance>()->begin(model);
}

void LevelView::showAllEntities() {
    for (const Cell* cell : model.getAllCells()) {
        // The cell's own modifiers are refreshed even where there is no piece, or one without a
        // view.
        if (cell->view) viewOf(*cell)->updateModifierPoolAnimatorStates();
        if (!cell->entity || !cell->entity->viewComponent) continue;
        cell->entity->viewComponent->entityWillAppear();
        for (const Modifier& modifier : cell->entity->modifiers.all()) updateModifierAnimatorState(modifier, false);
    }
}

void LevelView::placeIngredientArrow(GridPosition cell) {
    if (Object* arrow = instantiate("Prefabs/arrow_ingredients", root.get()))
        arrow->setLocalPosition(placeOf(cell + step(Directions::DOWN)));
}

// This is the centre of the full grid in the world, which isn't the middle of the cells when one
// side has empty columns.
float LevelView::getGameFieldXCenter() const { return root->position().x; }
