// The goals of a level and how far they are.
#pragma once

#include "board/model/cell.h"

#include <map>
#include <string>
#include <vector>

class LevelModel;
struct Picture;

class Target { // level files hold its types as numbers: new ones go to the end
public:
    enum class Types { NONE, COLLECT, REMOVE };
    enum class CollectTypes {
        NONE,
        RED_GEM,
        YELLOW_GEM,
        BLUE_GEM,
        MAGENTA_GEM,
        GREEN_GEM,
        PINK_GEM,
        MULTICOLOR_GEM,
        INGREDIENT_1,
        INGREDIENT_2,
        COOCKIE,
        ROCKET,
        BONUS,
        JET,
        BOMB,
        RAINBOW,
        CANDLE,
        APPLE
    };
    enum class RemoveTypes {
        NONE,
        CHAIN,
        WINDOW,
        ICE,
        WALL,
        WOOD_BOX,
        BOTTLE,
        WALLPAPER,
        BASKET,
        PARQUET,
        HIDDEN_STATUE,
        TULIP,
        COLORED_WOOD_BOX,
        PIE
    };

    Types type = Types::NONE;
    CollectTypes collectGoal = CollectTypes::NONE;
    RemoveTypes removeGoal = RemoveTypes::NONE;
    int currentCount = 0, limitCount = 0;
    int possibleLevelCount = 0;                                       // ingredients that the level may bring in
    int countOnStart = 0;                                             // the figure shown before play
    std::map<int, std::vector<GridPosition>> hiddenStatuesTargetData; // the cells of each statue, its first one first

    bool isCollectable() const;
    bool isRemovable() const;
    bool isGemCollect() const;
    GemColors getGemColor() const;
    bool isBonusCollect() const;
    BonusTypes getBonusType() const;
    bool isRocketCollect() const;
    bool isIngredient() const;
    IngredientTypes getIngredientType() const;
    bool isCookie() const;
    bool isCandle() const;
    bool isApple() const;
    bool isTulip() const;
    bool isHiddenStatueTarget() const;
    bool isCellModifier() const;
    bool isEntityModifier() const;
    bool isRemovalCounted() const;
    CellModifierTypes getCellModifierType() const;
    EntityModifierTypes getEntityModifierType() const;
    bool isCompleted() const { return currentCount == limitCount; }
    float percentage() const;
    std::string getTypeName() const; // such as COLLECT->RED_GEM
    const Picture* getView() const;
};

class LevelTargets {
public:
    std::map<int, Target> levelTargets; // 0, 1, 2 ... in the order of the level file

    void createTargetByType(int type, int subtype);
    void setTargetDataByType(int targetIndex, int limitCount, int possibleLevelCount);

    bool hasTarget(Target::CollectTypes type) const;
    bool hasTarget(Target::RemoveTypes type) const;
    std::vector<int> getTargetsIndexByTypes(std::span<const Target::CollectTypes> types) const;
    std::vector<int> getTargetsIndexByTypes(std::span<const Target::RemoveTypes> types) const;
    std::vector<GemColors> getColorTargetsIndexes() const;
    int getTargetIndexByType(CellModifierTypes type) const; // -1 without one
    float getTargetPercentage(int targetIndex) const;
    int getCountOfTargetsLeft() const; // all that was collected and removed so far
    bool isAllTargetsCompleted() const;

    // Each returns the keys of the targets that it advanced, in order.
    std::vector<int> tryCollectTarget(const CellDamageData& damage);
    std::vector<int> collectIngredient(const Cell& cell);
    void increaseTargetByType(CellModifierTypes type, int count);
    void increaseTargetLimitCountByType(CellModifierTypes type, int count);
};
