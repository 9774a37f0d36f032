#include "board/refill/decision_maker.h"

#include "engine/services.h"

namespace {
constexpr const char* NO_COLOR = "<b><color=magenta>[Algorithm Decision Warning] We have no color for column</color></b> ";

bool take(GFF_DecisionMaker::Plan& plan, int column, GFF_NewEntityData& entity) {
    const auto planned = plan.find(column);
    if (planned == plan.end()) return false;
    entity = planned->second.front();
    planned->second.pop_front();
    if (planned->second.empty()) plan.erase(planned);
    return true;
}
}

GFF_DecisionMaker::GFF_DecisionMaker(int, int, const std::map<int, Target>&, const LevelRtbaConfig&) {}

void GFF_DecisionMaker::prepareToGetGemAtColumn(int column) {
    if (futureFallingGemsColors.contains(column)) return;
    engine().log.info(NO_COLOR + std::to_string(column) + "<b><color=magenta>  we need to add by fly.</color></b>");
    weHaveNoEntitiesToFall();
}

GFF_NewEntityData GFF_DecisionMaker::getGemFallingAtColumn(int column) {
    GFF_NewEntityData entity;
    if (!take(futureFallingGemsColors, column, entity))
        engine().log.info(NO_COLOR + std::to_string(column) +
                          "<b><color=magenta>  we need to add by fly. Color became </color></b>NONE");
    take(replacements, column, entity);
    return entity;
}
