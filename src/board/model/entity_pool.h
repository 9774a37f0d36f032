// Makes, re-types and takes back every piece of a level, and owns them all.
#pragma once

#include "board/model/level_model.h"
#include "engine/routine.h"

#include <memory>
#include <vector>

struct LevelEntity;

// Where a piece is seen. Without one the pool works on plain data.
class IEntityViews {
public:
    virtual ~IEntityViews() = default;
    virtual void attach(Entity& entity, Cell& cell) = 0; // gives the piece a view on that cell, or moves the one it has
    virtual void refresh(Entity& entity) = 0;            // its kind or hit points have changed
    virtual void addModifierView(Entity& entity, Modifier& modifier) = 0;
    virtual void detach(Entity& entity) = 0;                         // it went back to the pool
    virtual void showBonusAppearEffect(Cell& cell, float delay) = 0; // seconds
};

class EntityCreatorAndPool {
public:
    EntityCreatorAndPool();
    ~EntityCreatorAndPool();
    IEntityViews* views = nullptr;

    void createFirstEntites(); // blank ones, so that play finds enough of them

    // A piece without a cell, on no screen: what plans and falls work with until it really enters.
    Entity& createEntity(PieceKind kind, Cell* cell = nullptr);
    Entity& createEntityOnStartByLevelData(const LevelEntity& record, Cell& cell);
    void place(Entity& entity, Cell& cell); // puts it there and shows it
    void addToPool(Entity& entity);         // destroyed or collected; the last one returned is the next one given
    void destroyEntity(Entity& entity);     // for good

    void modifyEntity(Entity& entity, PieceKind kind); // in place; its modifiers stay
    void modifyEntityToCookie(Entity& entity, int lives);
    void tryToModifyCellEntity(Cell& cell, GemColors color);
    void tryToModifyCellEntityAsBonus(Cell& cell, BonusTypes type,
                                      float timeUntilSeen = 0); // locks the cell a moment, shows the effect
    void addEntityModifierInGame(Entity& entity, EntityModifierTypes type, int hp);

    // Takes a cover off hit by hit; a tulip goes with it. Returns the seconds until all that has been seen.
    float setEntityModifierHpToZeroAndDestroyEntity(Cell& cell, EntityModifierTypes type);

private:
    Entity& addNew();
    Routine reduceEntityModifierHp(Ref<Entity> entity, Ref<LevelModel> model, EntityModifierTypes type);
    void dropEntityState(Entity& entity);
    bool startModifying(Cell& cell); // false when there is no piece
    std::vector<std::unique_ptr<Entity>> all;
    std::vector<Entity*> free;
    CellBlockInitiatorInfo blockInitiator;
};
