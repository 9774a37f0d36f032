// A layered obstacle on a cell or on a piece, and the ordered list of them that each cell and piece keeps.
#pragma once

#include "board/model/types.h"
#include "board/model/views.h"

#include <optional>
#include <span>
#include <vector>

struct SimpleVectorInt { // a position or a size as level files write it inside a modifier
    int x = 0, y = 0;
    bool operator==(const SimpleVectorInt&) const = default;
    constexpr operator GridPosition() const { return {x, y}; }
    template <class J> void json(J& j); // stands in level_file.h, as those below without a body
};

struct BottleDrop {
    int dropIndex = 0; // one drop of each index is taken when the bottle breaks
    BonusTypes bonusType = BonusTypes::NONE;
    GemColors gemColor = GemColors::NONE;
    bool operator==(const BottleDrop&) const = default;
    template <class J> void json(J& j) {
        j("dropIndex", dropIndex), j("bonusType", bonusType), j("gemColor", gemColor);
        j.onlyWrite("bonusTypeProp", bonusType);
    }
};

struct PortalAdditionalData {
    bool isInType = false;
    SimpleVectorInt supporterPosition{-1, -1}; // of an exit: the entry that feeds it
    SimpleVectorInt myPosition{-1, -1};
    bool operator==(const PortalAdditionalData&) const = default;
    template <class J> void json(J& j);
};

// Where a modifier is drawn. Its order is that of its layer plus the number of modifiers already there.
enum class ModifierLayers { UNDEFINED, HIDDEN_STATUE, BOTTOM, MIDDLE, TOP, PORTAL };

struct ModifierType { // a CellModifierTypes on a cell, an EntityModifierTypes on a piece
    constexpr ModifierType(CellModifierTypes type) : number(static_cast<int>(type)) {}
    constexpr ModifierType(EntityModifierTypes type) : number(static_cast<int>(type)) {}
    constexpr ModifierType(int number) : number(number) {}
    int number;
};

struct Modifier {
    Modifier() = default;
    explicit Modifier(ModifierType type, int hp = 1) : type(type.number), hp(hp) {}

    int type = 0; // the number of its ModifierType
    int hp = 1;
    SimpleVectorInt size;
    GemColors color = GemColors::NONE;
    std::vector<BottleDrop> bottleDrops;
    std::optional<PortalAdditionalData> portalData;
    static constexpr int MAX_SLICES = 6;

    // What play adds; the level file doesn't hold it.
    ModifierLayers modifierLayer = ModifierLayers::UNDEFINED;
    int sortingOrder = 0;    // decides which modifier is the highest, with or without a view
    std::uint8_t slices = 0; // of a pie: one bit a colour, the lowest for red
    Ref<IModifierView> modifierView;

    void cutPie(int colorLimit); // a slice and a hit point for every colour of the level
    bool hasSlice(GemColors colour) const;
    bool takeSlice(GemColors colour); // false when there is none of that colour; the hit point goes with the hit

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

    Modifier& add(Modifier modifier); // above those already on its layer

    Modifier* getHigestModifier(std::span<const CellModifierTypes> exceptedTypes = {});
    const Modifier* getHigestModifier(std::span<const CellModifierTypes> exceptedTypes = {}) const;
    Modifier* find(ModifierType type); // the first of that type
    const Modifier* find(ModifierType type) const;
    int hitPoints(ModifierType type) const; // -1 when there is none

    // One hit. At 0 hit points it leaves the pool, and its view goes after its clip. Returns what is left.
    int damage(ModifierType type);
    void setHp(ModifierType type, int hp);
    void remove(ModifierType type);
    void clear(); // views stay

    const std::vector<Modifier>& all() const { return modifiers; }
    std::vector<Modifier>& all() { return modifiers; }
    bool isEmpty() const { return modifiers.empty(); }
    int count() const { return static_cast<int>(modifiers.size()); }

private:
    void hit(std::vector<Modifier>::iterator modifier, int hp);
    std::vector<Modifier>::iterator first(ModifierType type);

    Of owner;
    std::vector<Modifier> modifiers;
};
