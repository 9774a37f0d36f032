// A layered obstacle on a cell or on a piece, and the ordered list of them that each cell and piece keeps.
#pragma once

#include "board/model/types.h"
#include "engine/ref.h"

#include <optional>
#include <span>
#include <vector>

class Object;

struct SimpleVectorInt {
    int x = 0, y = 0;
    bool operator==(const SimpleVectorInt&) const = default;
    template <class J> void json(J& j);
};

struct BottleDrop {
    int dropIndex = 0; // one drop of each index is taken when the bottle breaks
    BonusTypes bonusType = BonusTypes::NONE;
    GemColors gemColor = GemColors::NONE;
    bool operator==(const BottleDrop&) const = default;
    template <class J> void json(J& j);
};

struct PortalAdditionalData {
    bool isInType = false;
    SimpleVectorInt supporterPosition{-1, -1}; // of an exit: the entry that feeds it
    SimpleVectorInt myPosition{-1, -1};
    template <class J> void json(J& j);
};

enum class ModifierLayers { UNDEFINED, HIDDEN_STATUE, BOTTOM, MIDDLE, TOP, PORTAL };

struct Modifier {
    int type = 0; // a CellModifierTypes on a cell, an EntityModifierTypes on a piece
    int hp = 1;
    SimpleVectorInt size;
    GemColors color = GemColors::NONE;
    std::vector<BottleDrop> bottleDrops;
    std::optional<PortalAdditionalData> portalData;

    // What play adds; the level file doesn't hold it.
    ModifierLayers modifierLayer = ModifierLayers::UNDEFINED;
    int sortingOrder = 0;     // decides which modifier is the highest, with or without a view
    Ref<Object> modifierView; // none on boards without a picture

    CellModifierTypes cellModifierType() const { return static_cast<CellModifierTypes>(type); }
    EntityModifierTypes entityModifierType() const { return static_cast<EntityModifierTypes>(type); }
    template <class J> void json(J& j);
};

// The modifiers of one cell or one piece, in the order they were added. Copying a pool copies the modifiers' values,
// so a saved pool restores a board exactly. References into it hold until the pool changes.
class ModifiersPool {
public:
    enum class Of { CELL, ENTITY };
    explicit ModifiersPool(Of owner) : owner(owner) {}

    // Lays it above those already on its layer; a view, if it has one, moves under the parent.
    Modifier& add(Modifier modifier, Object* parent = nullptr);

    Modifier* getHigestModifier(std::span<const CellModifierTypes> exceptedTypes = {});
    const Modifier* getHigestModifier(std::span<const CellModifierTypes> exceptedTypes = {}) const;
    Modifier* find(int type); // the first of that type
    const Modifier* find(int type) const;
    bool containsAny(std::span<const CellModifierTypes> types) const;
    int hitPoints(int type) const; // -1 when there is none

    void damage(int type); // one hit; at 0 hit points it leaves the pool and its view goes after its clip
    void setHp(int type, int hp);
    void remove(int type);
    void destroyAll(); // views too, at once
    void clear();      // views stay

    const std::vector<Modifier>& all() const { return modifiers; }
    std::vector<Modifier>& all() { return modifiers; }
    bool isEmpty() const { return modifiers.empty(); }
    int count() const { return static_cast<int>(modifiers.size()); }

private:
    Of owner;
    std::vector<Modifier> modifiers;
};
