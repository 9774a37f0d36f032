#include "board/model/modifier.h"

#include "board/model/obstacle_rules.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace {

int getStartingSOByLayer(ModifierLayers layer) {
    switch (layer) {
    case ModifierLayers::HIDDEN_STATUE: return 2;
    case ModifierLayers::BOTTOM: return 3;
    case ModifierLayers::PORTAL: return 4;
    case ModifierLayers::MIDDLE: return 5;
    case ModifierLayers::UNDEFINED: return 6;
    case ModifierLayers::TOP: return 8;
    }
    return -1;
}

}

void Modifier::cutPie(int colorLimit) {
    slices = static_cast<std::uint8_t>((1 << std::clamp(colorLimit, 0, MAX_SLICES)) - 1);
    hp = std::popcount(slices);
}

bool Modifier::hasSlice(GemColors colour) const {
    return colour > GemColors::NONE && colour < GemColors::MULTICOLOR && slices >> (static_cast<int>(colour) - 1) & 1;
}

bool Modifier::takeSlice(GemColors colour) {
    if (!hasSlice(colour)) return false;
    slices &= ~(1 << (static_cast<int>(colour) - 1));
    return true;
}

Modifier& ModifiersPool::add(Modifier modifier) {
    const auto layer = owner == Of::CELL ? rulesOf(modifier.cellModifierType()).layer : ModifierLayers::UNDEFINED;
    const auto below = std::ranges::count(modifiers, layer, &Modifier::modifierLayer);
    modifier.modifierLayer = layer;
    modifier.sortingOrder = getStartingSOByLayer(layer) + static_cast<int>(below);

    return modifiers.emplace_back(std::move(modifier));
}

const Modifier* ModifiersPool::getHigestModifier(std::span<const CellModifierTypes> exceptedTypes) const {
    const Modifier* highest = nullptr;
    for (const Modifier& modifier : modifiers)
        if (std::ranges::find(exceptedTypes, modifier.cellModifierType()) == exceptedTypes.end())
            if (!highest || modifier.sortingOrder > highest->sortingOrder) highest = &modifier;
    return highest;
}

Modifier* ModifiersPool::getHigestModifier(std::span<const CellModifierTypes> exceptedTypes) {
    return const_cast<Modifier*>(std::as_const(*this).getHigestModifier(exceptedTypes));
}

std::vector<Modifier>::iterator ModifiersPool::first(ModifierType type) {
    return std::ranges::find(modifiers, type.number, &Modifier::type);
}

Modifier* ModifiersPool::find(ModifierType type) {
    const auto found = first(type);
    return found == modifiers.end() ? nullptr : &*found;
}

const Modifier* ModifiersPool::find(ModifierType type) const { return const_cast<ModifiersPool*>(this)->find(type); }

int ModifiersPool::hitPoints(ModifierType type) const {
    const Modifier* modifier = find(type);
    return modifier ? modifier->hp : -1;
}

int ModifiersPool::damage(ModifierType type) {
    const auto modifier = first(type);
    if (modifier == modifiers.end()) return 0;
    const int left = modifier->hp - 1;
    hit(modifier, left);
    return left;
}

void ModifiersPool::setHp(ModifierType type, int hp) {
    if (const auto modifier = first(type); modifier != modifiers.end()) hit(modifier, hp);
}

void ModifiersPool::hit(std::vector<Modifier>::iterator modifier, int hp) {
    modifier->hp = hp;
    if (modifier->modifierView) modifier->modifierView->showHit(*modifier);
    if (hp > 0) return;
    if (owner == Of::ENTITY && modifier->modifierView) modifier->modifierView->stayBehind();
    remove(modifier->type);
}

void ModifiersPool::remove(ModifierType type) {
    const auto modifier = first(type);
    if (modifier == modifiers.end()) return;
    const bool goesAtOnce = owner == Of::CELL && rulesOf(modifier->cellModifierType()).leavesAtOnce;
    if (modifier->modifierView) modifier->modifierView->leave(goesAtOnce);
    modifiers.erase(modifier);
}

void ModifiersPool::clear() { modifiers.clear(); }
