#include "board/model/entity_pool.h"

#include "board/model/level_file.h"
#include "core/game_parameters.h"
#include "core/session.h"

#include <algorithm>

namespace {

constexpr std::size_t FIRST_ENTITIES_COUNT = 99;
constexpr float TIME_BETWEEN_HITS = 0.5f; // seconds, while a cover is taken off

}

EntityCreatorAndPool::EntityCreatorAndPool() = default;
EntityCreatorAndPool::~EntityCreatorAndPool() = default;

void EntityCreatorAndPool::createFirstEntites() {
    while (free.size() < FIRST_ENTITIES_COUNT) free.push_back(&addNew());
}

Entity& EntityCreatorAndPool::addNew() { return *all.emplace_back(std::make_unique<Entity>()); }

Entity& EntityCreatorAndPool::createEntity(PieceKind kind, Cell* cell) {
    Entity* entity;
    if (free.empty())
        entity = &addNew();
    else {
        entity = free.back();
        free.pop_back();
    }
    modifyEntity(*entity, kind);
    entity->setDoubleBonusType(BonusTypes::NONE, BonusTypes::NONE);
    if (cell) place(*entity, *cell);
    return *entity;
}

Entity& EntityCreatorAndPool::createEntityOnStartByLevelData(const LevelEntity& record, Cell& cell) {
    Entity& entity = addNew();
    const bool isCookie = record.entityType() == EntityTypes::COOKIE;
    entity.type = record.type;
    entity.subtype = isCookie ? 0 : record.subtype;
    entity.setHp(isCookie ? record.subtype : 0);
    for (const Modifier& modifier : record.modifiers) entity.modifiers.add(modifier);
    place(entity, cell);
    return entity;
}

void EntityCreatorAndPool::place(Entity& entity, Cell& cell) {
    cell.entity = &entity;
    if (views) views->attach(entity, cell);
}

void EntityCreatorAndPool::addToPool(Entity& entity) {
    dropEntityState(entity);
    entity.behaveComponent.isLogicFalling = false; // it may have been collected on its way
    entity.behaveComponent.isImmuneForDamage = false;
    entity.behaveComponent.portalsPassed.clear();
    if (views) views->detach(entity);
    entity.modifiers.clear();
    free.push_back(&entity);
}

void EntityCreatorAndPool::destroyEntity(Entity& entity) {
    if (views) views->detach(entity);
    std::erase(free, &entity);
    const auto owned = std::ranges::find(all, &entity, &std::unique_ptr<Entity>::get);
    if (owned == all.end()) return;
    std::swap(*owned, all.back());
    all.pop_back();
}

void EntityCreatorAndPool::dropEntityState(Entity& entity) {
    entity.setBonusActive(false);
    entity.behaveComponent.isDestroyed = false;
    entity.behaveComponent.isBonusActivated = false;
    entity.behaveComponent.isCatchedByIngredientCatcher = false;
}

void EntityCreatorAndPool::modifyEntity(Entity& entity, PieceKind kind) {
    entity.type = static_cast<int>(kind.type);
    entity.subtype = kind.subtype;
    entity.setHp(kind.type == EntityTypes::COOKIE ? kind.subtype : 0);
    dropEntityState(entity);
    if (views) views->refresh(entity);
}

void EntityCreatorAndPool::modifyEntityToCookie(Entity& entity, int lives) {
    entity.type = static_cast<int>(EntityTypes::COOKIE);
    entity.subtype = 0;
    entity.setDoubleBonusType(BonusTypes::NONE, BonusTypes::NONE);
    entity.setHp(std::max(lives, 1));
    dropEntityState(entity);
    if (views) views->refresh(entity);
}

// Others leave the cell alone while its piece turns into another.
bool EntityCreatorAndPool::startModifying(Cell& cell) {
    if (!cell.entity) return false;
    cell.entity->resetAllAnimationStates();
    cell.entity->changeAnimatorState(EntityAnimationTypes::RESET);
    if (cell.cellBlockController)
        blockCellForAWhile(cell, blockInitiator, BlockPurpose::ALL,
                           GameSession::getGameParams().getFloatValue(GameParametersKeys::BONUS_MODIFY_TIME));
    return true;
}

void EntityCreatorAndPool::tryToModifyCellEntity(Cell& cell, GemColors color) {
    if (!startModifying(cell)) return;
    cell.entity->entityWillAppear();
    modifyEntity(*cell.entity, color);
}

void EntityCreatorAndPool::tryToModifyCellEntityAsBonus(Cell& cell, BonusTypes type, float timeUntilSeen) {
    if (!startModifying(cell)) return;
    if (views) views->showBonusAppearEffect(cell, timeUntilSeen);
    modifyEntity(*cell.entity, type);
}

void EntityCreatorAndPool::addEntityModifierInGame(Entity& entity, EntityModifierTypes type, int hp) {
    Modifier& added = entity.modifiers.add(Modifier(type, hp));
    if (views) views->addModifierView(entity, added);
}

float EntityCreatorAndPool::setEntityModifierHpToZeroAndDestroyEntity(Cell& cell, EntityModifierTypes type) {
    const int hp = getModifierHitPoints(*cell.entity, type);
    if (hp < 0) return 0;
    if (cell.view)
        cell.view->start(reduceEntityModifierHp(cell.entity, cell.model, type));
    else {
        cell.entity->modifiers.remove(type);
        if (isTulip(*cell.entity)) destroyEntity(*std::exchange(cell.entity, nullptr));
    }
    return static_cast<float>(hp + 1) * TIME_BETWEEN_HITS;
}

// The piece may fall to another cell meanwhile, or be taken back.
Routine EntityCreatorAndPool::reduceEntityModifierHp(Ref<Entity> entity, Ref<LevelModel> model, EntityModifierTypes type) {
    co_await nextFrame();
    while (entity && getModifierHitPoints(*entity, type) > 0) {
        entity->modifiers.damage(type);
        co_await seconds(TIME_BETWEEN_HITS);
    }
    if (!entity || !isTulip(*entity)) co_return;
    const auto home = std::ranges::find(model->getAllCells(), entity.get(), &Cell::entity);
    if (home != model->getAllCells().end()) destroyEntity(*std::exchange((*home)->entity, nullptr));
}
