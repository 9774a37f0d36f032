#include "board/model/obstacle_rules.h"
#include "engine/services.h"

namespace {
constexpr int MAX_DROP_INDEX = 3;
}

// Beside a match it takes its own colour only; a multicolour one takes all.
void hitBottle(Cell& cell, Modifier& bottle, const CellHit& hit) {
    if (!hit.asNeighbour || hit.destroyColor == bottle.color || hit.destroyColor == GemColors::MULTICOLOR ||
        bottle.color == GemColors::MULTICOLOR)
        cell.changeCellModifierHitPoints();
}

void BottleAdditionalData::setupBottleDrops() {
    dropsToUse.clear();
    for (int index = 0; index < MAX_DROP_INDEX; ++index) {
        std::vector<const BottleDrop*> choice;
        for (const BottleDrop& drop : drops)
            if (drop.dropIndex == index) choice.push_back(&drop);
        if (!choice.empty()) dropsToUse.push_back(*choice[engine().random.whole(0, static_cast<int>(choice.size()))]);
    }
}
