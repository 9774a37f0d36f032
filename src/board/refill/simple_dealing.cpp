#include "board/refill/simple_dealing.h"

#include "board/engine/level_history.h"
#include "board/matching/match_searcher.h"
#include "board/model/entity_pool.h"
#include "board/refill/color_choose_helper.h"
#include "board/refill/decision_maker.h"
#include "engine/services.h"

#include <algorithm>

namespace {

constexpr int WANTED_MOVES = 3, MOST_DEALS = 100;

// Gems without a match, dealt until there are enough moves; the last deal stays in any case.
int deal(ILevelController& controller, const std::vector<Cell*>& cells) {
    LevelModel& model = *controller.levelModel;
    EntityCreatorAndPool& pool = *controller.entityPool;
    MatchSearcher searcher;
    searcher.initialize(&controller);
    int moves = 0;
    for (int deals = 0; deals < MOST_DEALS && moves < WANTED_MOVES; ++deals) {
        for (Cell* cell : cells) pool.modifyEntity(*cell->entity, EntityTypes::GEM, 0);
        for (Cell* cell : cells) {
            const GemColors color = ColorChooseHelper::getPossibleColorByNoCombinationCheck(model, cell->positionInModel);
            pool.modifyEntity(*cell->entity, EntityTypes::GEM, static_cast<int>(color));
        }
        moves = static_cast<int>(searcher.findAllPossiblesCombinationsOnField(true).size());
    }
    return moves;
}

}

void ShuffleEntitiesCommand::initialize(ILevelController& levelController) {
    name = "ShuffleEntities";
    BaseCommand::initialize(levelController);
}

void ShuffleEntitiesCommand::executeExt(const std::any&, Success success) {
    std::vector<Cell*> gems;
    std::ranges::copy_if(controller->levelModel->getAllCells(), std::back_inserter(gems),
                         [](const Cell* cell) { return cell->entity && isCanShuffle(*cell->entity); });
    success(!gems.empty() && deal(*controller, gems) > 0);
}
