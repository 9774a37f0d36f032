/*
 * Covers one more cell with wallpaper when the current move is on record and damaged none of it.
 * The cells that may be covered are gathered first, then one is picked, loses its piece and gets
 * the modifier. The goal is raised only after a cell has really been covered, so the two stay in
 * step. Whatever happens, done is called before execute returns.
 */
#include "board/obstacles/add_wallpaper_command.h"

#include "board/attempt.h"
#include "board/model/entity_pool.h"
#include "board/model/level_history.h"
#include "board/refill/chance.h"
#include "board/view/cell_view.h"
#include "core/sound_manager.h"

namespace {

constexpr auto WALLPAPER = CellModifierTypes::WALLPAPER;
// These may stay in a cell that gets covered; a modifier of another kind rules the cell out.
constexpr std::array MAY_BE_COVERED{CellModifierTypes::INGREDIENT_CATCH, CellModifierTypes::FALL_DOOR, CellModifierTypes::PORTAL};
constexpr std::array SEARCH_PRIORITY{isFreeGem, isFreeBonus}; // special pieces only when no gem is left

// The way to the wallpaper that it grows from.
GridPosition findSide(const Cell& cell) {
    // The first neighbour with wallpaper decides. For a cell at (3, 4) beside wallpaper at (2, 4)
    // the result is (-1, 0).
    for (const Cell* neighbour : cell.model->checkWallsOfNeighbourCells(cell))
        if (isContainModifier(*neighbour, WALLPAPER)) return neighbour->positionInModel - cell.positionInModel;
    return {};
}

void cover(Cell& cell, EntityCreatorAndPool& pieces) {
    // The cell lets go of its piece at once, but the piece is destroyed only after the view has
    // been handed it.
    Entity* piece = std::exchange(cell.entity, nullptr);
    const GridPosition side = findSide(cell);
    Modifier& wallpaper = cell.modifiers.add(Modifier(WALLPAPER));
    if (cell.view) viewOf(cell)->showAddedModifier(wallpaper, side, piece);
    if (piece) pieces.destroyEntity(*piece);
    SoundManager::play(SoundKeys::WALLPAPER_ACTION);
}

}

void PAddWallpaperCommand::execute(Done done) {
    const LevelMoveData* move = attempt.history.getCurrentTurnLevelMoveData();
    if (move && !move->isWallpaperDamagedOnMove && addOneMoreWallpaperOnField()) changeWallPaperAtTargets();
    done();
}

bool PAddWallpaperCommand::addOneMoreWallpaperOnField() const {
    const std::vector<Cell*> cells = getSuitableNeigbourCells();
    if (cells.empty()) return false;
    cover(*anyOf(cells), attempt.pieces);
    return true;
}

std::vector<Cell*> PAddWallpaperCommand::getSuitableNeigbourCells() const {
    const LevelModel& model = attempt.board;
    std::vector<Cell*> suitable;
    for (const auto holdsPiece : SEARCH_PRIORITY) {
        for (const Cell* cell : model.getAllCells()) {
            if (!isContainModifier(*cell, WALLPAPER)) continue;
            for (Cell* neighbour : model.checkWallsOfNeighbourCells(*cell))
                if (holdsPiece(*neighbour) && !isContainAnyModifierExcept(neighbour, MAY_BE_COVERED))
                    suitable.push_back(neighbour);
        }
        // Checked after a pass over the whole board, so a single gem beside one wallpaper keeps
        // the bonuses beside all others off the list.
        if (!suitable.empty()) break;
    }
    return suitable;
}

void PAddWallpaperCommand::changeWallPaperAtTargets() const {
    LevelTargets& targets = attempt.board.targets;
    targets.increaseTargetLimitCountByType(WALLPAPER, 1);
    const int index = targets.getTargetIndexByType(WALLPAPER);
    // The index is tested first, so at() is not reached with a negative one.
    if (index >= 0) attempt.level.changeLevelTargetBySomeEvent(index, targets.levelTargets.at(index));
}
