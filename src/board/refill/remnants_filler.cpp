#include "board/refill/remnants_filler.h"

#include "board/model/entity_pool.h"
#include "board/refill/color_choose_helper.h"

namespace {
constexpr int MAX_TRY_COUNT = 10;
}

// Of the tries that find no colour for some place, the one with the fewest such places stays.
void GFF_RemmantsFiller::fillFieldRemmants() {
    EntityCreatorAndPool& pool = *model->entityCreator;
    for (Cell* cell : model->getAllCells()) {
        if (isGemGenerationBlocker(*cell)) continue;
        if (cell->entity ? cell->entity->is(EntityTypes::NONE) : !isBlockByCellModifier(*cell))
            places.push_back({cell, cell->entity ? cell->entity : &pool.createEntity(EntityTypes::NONE), !cell->entity});
    }

    std::vector<GemColors> colors(places.size()), bestColors;
    for (int tries = 0, fewest = 0; tries < MAX_TRY_COUNT; ++tries) {
        const int excluded = fillOnce(colors);
        takeOff();
        if (tries > 0 && excluded >= fewest) continue;
        fewest = excluded;
        bestColors = colors;
        if (excluded == 0) break;
    }

    auto color = bestColors.begin();
    for (const auto& [cell, entity, isNew] : places) {
        pool.modifyEntity(*entity, *color++);
        if (isNew) pool.place(*entity, *cell);
    }
}

int GFF_RemmantsFiller::fillOnce(std::vector<GemColors>& colors) {
    int excluded = 0;
    auto color = colors.begin();
    for (const auto& [cell, entity, isNew] : places) {
        const ColorChooseHelper::Choice choice = ColorChooseHelper::choose(*model, cell->positionInModel);
        excluded += choice.isEveryColorExcluded;
        *color = choice.color == GemColors::NONE ? ColorChooseHelper::anyColor(*model) : choice.color;
        entity->type = static_cast<int>(EntityTypes::GEM);
        entity->subtype = static_cast<int>(*color++);
        cell->entity = entity;
    }
    return excluded;
}

void GFF_RemmantsFiller::takeOff() {
    for (const auto& [cell, entity, isNew] : places) {
        entity->type = static_cast<int>(EntityTypes::NONE);
        if (isNew) cell->entity = nullptr;
    }
}
