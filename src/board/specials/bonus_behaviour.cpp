/*
 * Gives the behaviours their common means: the explosion pattern, the locks, the walls, the hits
 * beside a line and the strike on a single cell. A derived class fills the list of targets, which
 * the locks, the shaking and the side hits then read, so it has to be filled before they are
 * called. The board is held by a counter in the model, raised by holdBoard() and lowered by
 * complete().
 */
#include "board/specials/bonus_behaviour.h"

#include "board/model/common_use_methods.h"
#include "board/specials/bonus_activator.h"
#include "board/view/shake_effect.h"
#include "core/game_parameters.h"
#include "core/session.h"
#include "engine/services.h"

#include <algorithm>

BaseBonusBehaviour::BaseBonusBehaviour(Attempt& attempt, Cell& cell, Entity* piece)
    : cell(cell),
      attempt(attempt),
      model(attempt.board),
      pattern(PatternsOfExplosions::getExplodePatternByType(cell)),
      piece(piece) {}

void BaseBonusBehaviour::complete() {
    // One call for one holdBoard(): a missing call leaves the counter up, a second takes away the
    // share of another behaviour.
    model.activeBonusCounter--;
    if (isPieceInPlace()) cell.entity->behaveComponent.isBonusActivated = false;
}

void BaseBonusBehaviour::blockTargets(BlockPurpose purpose) {
    for (Cell* target : targets) blockCell(*target, blockInitiator, purpose);
}

void BaseBonusBehaviour::removeInnerWalls(const IExplosionPattern& area) const {
    std::vector<GridPosition> shape = area.getPatternCoords(cell);
    shape.push_back(cell.positionInModel);
    for (const auto& [position, inner] : CommonUseMethods::findWallsInsideExplosionAreaPerimeter(shape))
        if (Cell* inside = model.getCell(position)) inside->removeCellWall(inner);
}

void BaseBonusBehaviour::shakeAroundBlast() const {
    std::vector<Cell*> around;
    for (const Cell* target : targets)
        std::ranges::copy_if(model.getNeighborCells(target->positionInModel, ALL_NEIGHBOURS), std::back_inserter(around),
                             isContainEntity);
    ShakeEffect::applyShakeEffectUsingParameters(cell, around, AnimationParameters::EXPLOSION_SHAKING);
}

CellList BaseBonusBehaviour::openNeighbours(const Cell& target) const { return model.checkWallsOfNeighbourCells(target); }

void BaseBonusBehaviour::hitBesideLine(const Cell& target, bool isVertical, bool isStart) const {
    using enum Directions;
    std::vector<Cell*> beside;
    if (isFreeGem(target)) beside = openNeighbours(target);
    // A flank that is already in the list as an open neighbour isn't added again, so it takes one
    // hit and not two.
    if (isStart)
        for (const Directions side : isVertical ? std::array{LEFT, RIGHT} : std::array{UP, DOWN})
            if (Cell* flank = model.getCell(target.positionInModel + step(side));
                flank && std::ranges::find(beside, flank) == beside.end())
                beside.push_back(flank);
    for (Cell* neighbour : beside)
        if (std::ranges::find(targets, neighbour) == targets.end())
            neighbour->tryToDamage(GemColors::NONE, EntityExplosionTypes::ROCKET, true);
}

// The cells come by value, since the list has to outlive the caller's temporary across the frames.
// After 0.3 seconds the wait ends whatever still falls: with frames of 0.2 seconds it lasts two of
// them.
Routine BaseBonusBehaviour::waitForFalling(std::vector<Cell*> cells) const {
    constexpr float LONGEST = 0.3f;
    const auto isFalling = [](const Cell* one) { return one->entity && one->entity->behaveComponent.isFalling(); };
    for (float time = 0; time < LONGEST && std::ranges::any_of(cells, isFalling); time += engine().clock.frameTime)
        co_await nextFrame();
}

void BaseBonusBehaviour::strike(Cell& target, EntityExplosionTypes type) {
    blockCellForAWhile(target, blockInitiator, BlockPurpose::ALL, gameTime(GameParametersKeys::BOMB_EXPLOSION_CELL_LOCK_TIME));
    // The firing piece is marked as activated, so BonusActivator::strike() would turn a bare one
    // away and leave it on the board.
    const bool isOwn = piece && &target == &cell;
    isOwn ? BonusActivator::hitDirectly(target, type) : BonusActivator::strike(target, type);
}

float BaseBonusBehaviour::gameTime(std::string_view parameter) { return GameSession::getGameParams().getFloatValue(parameter); }
