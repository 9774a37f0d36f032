#include "board/engine/fall_down_animator.h"

#include "board/view/animation_parameters.h"
#include "board/view/entity_view.h"
#include "core/sound_manager.h"
#include "engine/services.h"
#include "engine/tween.h"

namespace {

using Timings = AnimationParameters;
constexpr float FALLING_TIME = Timings::FALLING_TIME;
constexpr Vec3 FALLING_SPAN{0, -Timings::FALLING_SPAN}, PORTAL_INDENT{0, 0.5f};

// A landing: squash and dip, recover, a smaller squash and dip, recover.
struct Bounce {
    float time;
    Vec3 scale, shift;
    Easing easing;
};
constexpr Vec3 DIP{0, Timings::SHAKING_SPAN};
constexpr Bounce LANDING[] = {
    {Timings::SHAKING_TIME, {1.08f, 0.92f, 1}, DIP, Timings::SHAKING_EASE},
    {Timings::NORMALIZE_TIME, {1, 1, 1}, {}, Timings::NORMALIZE_EASE},
    {Timings::SECOND_WAVE_NORMALIZE_TIME, {1.03f, 0.97f, 1}, DIP* Timings::SECOND_WAVE_SHAKING_COEF, Timings::SHAKING_EASE},
    {Timings::SECOND_WAVE_NORMALIZE_TIME, {1, 1, 1}, {}, Timings::NORMALIZE_EASE}};

constexpr Vec3 SCALE_AT_CONTACT{1.05f, 0.95f, 1};

// A column that lands gives way from below: each piece sinks by what those under it are squashed.
constexpr float SINKING = 0.04f; // units for each of them
constexpr int MOST_UNDER_IT = 4;

Easing fallEasing(const FallGameFieldVO::EntityPositionData& record) {
    return record.isFirstFallStep ? Easing::IN_SINE : Timings::FALLING_EASE;
}

// It takes over from the fall to the cell above, which moved until the last frame: not one frame is spent standing still.
void goOn(Tween& fall) { fall.jumpTo(engine().clock.frameTime); }

}

void FallDownAnimatorComponent::animateFalling(const FallGameFieldVO& fall) {
    for (const auto& record : fall.entityFallPositionData) {
        const Cell& target = *model->getCell(record.endFallPosition);
        if (target.entity != record.entity) continue; // an ingredient that was collected on the way

        auto& isTweenFalling = record.entity->behaveComponent.isTweenFalling;
        isTweenFalling = false;
        isTweenFalling.begin(FALLING_TIME);
        if (!record.entity->viewComponent) continue;
        viewOf(*record.entity)->stopMotion();
        if (record.fallPath.back().isPortalEnter)
            fallThroughPortal(record, getViewPosition(*model->getCell(record.startFallPosition)), getViewPosition(target));
        else
            fallToCell(record, target);
    }
}

void FallDownAnimatorComponent::fallToCell(const FallGameFieldVO::EntityPositionData& record, const Cell& target) const {
    EntityView& view = *viewOf(*record.entity);
    const Vec3 cell = getViewPosition(target);
    Tween fall = moveTo(view.object(), cell + FALLING_SPAN, FALLING_TIME).ease(fallEasing(record));
    if (record.isEntityNew) {
        view.comeOut(cell.y + getViewSize(target) / 2);
        fall.onStart([&view] { view.entityWillAppear(); });
    }
    const int under = isHaveAnyModifier(*record.entity) ? 0 : landingUnder(target); // it would sink out of its cover
    fall.onComplete([&view, cell, under] {
        land(view.object(), cell);
        if (under > 0) sink(view.getViewTransform(), SINKING * static_cast<float>(under));
    });
    goOn(fall);
}

void FallDownAnimatorComponent::fallThroughPortal(const FallGameFieldVO::EntityPositionData& record, Vec3 inPortal,
                                                  Vec3 outPortal) {
    EntityView& view = *viewOf(*record.entity);
    const auto leaveOverExit = [&view, outPortal] {
        view.changeAnimatorState(EntityAnimationTypes::PORTAL_OUT);
        view.object().setPosition(outPortal + PORTAL_INDENT);
        view.object().leap();
    };
    Tween sink = moveTo(view.object(), inPortal - PORTAL_INDENT, FALLING_TIME / 2);
    sink.ease(fallEasing(record))
        .onStart([&view] {
            SoundManager::play(SoundKeys::PORTAL_ACTION);
            view.changeAnimatorState(EntityAnimationTypes::PORTAL_IN);
        })
        .onComplete([&view, leaveOverExit, outPortal] {
            leaveOverExit();
            moveTo(view.object(), outPortal + FALLING_SPAN, FALLING_TIME / 2).ease(Easing::LINEAR).onComplete([&view, outPortal] {
                land(view.object(), outPortal);
            });
        })
        .onEnd(leaveOverExit); // also when the next fall cuts it short
    goOn(sink);
}

int FallDownAnimatorComponent::landingUnder(const Cell& target) const {
    int count = 0;
    for (GridPosition at = target.positionInModel; count < MOST_UNDER_IT; ++count) {
        at = at + step(Directions::DOWN);
        const Cell* below = model->getCell(at);
        if (!below || !below->entity || !below->entity->behaveComponent.isLogicFalling) break;
    }
    return count;
}

// The picture alone, on top of the landing that every piece has.
void FallDownAnimatorComponent::sink(Object& picture, float depth) {
    moveLocalTo(picture, {0, -depth}, Timings::SHAKING_TIME).ease(Timings::SHAKING_EASE).onComplete([&picture] {
        moveLocalTo(picture, {}, Timings::NORMALIZE_TIME).ease(Timings::NORMALIZE_EASE);
    });
}

void FallDownAnimatorComponent::land(Object& piece, Vec3 cell) {
    piece.setLocalScale(SCALE_AT_CONTACT); // tweens begun now move from the next frame on
    std::vector<Tween> squash, dip;
    for (const Bounce& step : LANDING) {
        squash.push_back(scaleTo(piece, step.scale, step.time).ease(step.easing));
        dip.push_back(moveTo(piece, cell + step.shift, step.time).ease(step.easing));
    }
    sequence(piece, std::move(squash)).ease(Easing::LINEAR);
    sequence(piece, std::move(dip)).ease(Easing::LINEAR);
    SoundManager::play(SoundKeys::ENTITY_DROPPED_DOWN);
}
