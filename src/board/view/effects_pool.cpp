/*
 * Lends effect objects by template name from a stack kept for that name, and builds a new one when
 * the stack runs out. Idle ones hang inactive below a holder, which initDefaultCachsedEffects
 * creates, so that call has to come first. A lent effect may be hung elsewhere and go with its
 * parent, hence the checked Refs in the stacks and in the delayed return.
 */
#include "board/view/effects_pool.h"

#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"

namespace {

struct Stock {
    std::string_view name;
    int count;
};
constexpr Stock MADE_AT_LEVEL_START[] = {
    {EffectNames::BOMB_DESTROY_NAME, 2},          {EffectNames::DOUBLE_BOMB_DESTROY_NAME, 2},
    {EffectNames::ROCKET_INIT_EXPLOSION_NAME, 2}, {EffectNames::ROCKET_MEET_OBSTACLE_NAME, 2},
    {EffectNames::ROCKET_TO_LAUNCH_NAME, 2},      {EffectNames::TRAIL_EFFECT_NAME, 2},
    {EffectNames::PREGAME_TRAIL_EFFECT_NAME, 4}};

}

void EffectsPool::initDefaultCachsedEffects() {
    parentObj = &Object::create("Effects Holder");
    for (const Stock& stock : MADE_AT_LEVEL_START)
        for (int i = 0; i < stock.count; ++i)
            cashedEffectInstances[std::string(stock.name)].push_back(&createInstantEffectByName(stock.name));
}

void EffectsPool::destroyed() {
    if (parentObj) parentObj->destroyNow();
}

Object& EffectsPool::createInstantEffectByName(std::string_view name) {
    Object* effect = instantiate(concat("Prefabs/Effects/", name), parentObj.get());
    if (!effect) { // nothing to see, but whoever waits for it doesn't wait in vain
        engine().log.error(concat("There is no effect \"", name, '"'));
        effect = &Object::create(std::string(name), parentObj.get());
    }
    effect->setActive(false);
    return *effect;
}

Object& EffectsPool::getEffectInstanceByName(std::string_view name) {
    const auto known = cashedEffectInstances.find(name);
    // Entries whose object has gone are dropped on the way: with three in the stack and the last
    // one dead, the second is lent and one remains.
    while (known != cashedEffectInstances.end() && !known->second.empty()) {
        const Ref<Object> effect = known->second.back();
        known->second.pop_back();
        if (effect) return *effect;
    }
    return createInstantEffectByName(name);
}

void EffectsPool::returnEffectToPool(std::string_view name, Object& effect) {
    effect.setActive(false);
    // Taken off whatever it hung on for its play, or it would go down with that.
    effect.setParent(parentObj.get(), Keep::LOCAL);
    cashedEffectInstances[std::string(name)].push_back(&effect);
}

void EffectsPool::returnEffectToPool(std::string_view name, Object& effect, float afterSeconds) {
    // The name is copied, because the caller's string may be gone when the time is up.
    start([this, name = std::string(name), effect = Ref(&effect), afterSeconds]() -> Routine {
        co_await seconds(afterSeconds);
        if (effect) returnEffectToPool(name, *effect); // it may have gone with the board that it hung on
    });
}

Object& EffectsPool::show(std::string_view name, Vec3 position, float lifetime) {
    Object& effect = getEffectInstanceByName(name);
    effect.setPosition(position);
    effect.setActive(true);
    // After that time it is switched off, finished or not, and may be lent again, so callers
    // shouldn't hold on to it any longer.
    returnEffectToPool(name, effect, lifetime);
    return effect;
}
