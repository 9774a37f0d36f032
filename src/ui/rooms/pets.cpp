#include "ui/rooms/pets.h"

#include "core/sound_manager.h"
#include "engine/services.h"
#include "engine/templates.h"

void PetController::describe(Description<PetController>& d) {
    d.fields<&PetController::textLeft, &PetController::textRight, &PetController::lines>().operations<&PetController::speak>();
}

void PetController::showDilog(std::string_view text) {
    const bool isRight = object().position().x > 0;
    if (const Ref<Object>& bubble = isRight ? textLeft : textRight) bubble->find<Text>()->text = text;
    auto* animator = get<Animator>();
    if (!animator) return;
    animator->set("DirectionDialog", isRight ? 0 : 1);
    animator->set("Speak", true);
}

void PetController::hideDilog() {
    if (auto* animator = get<Animator>()) animator->set("Speak", false);
}

void PetController::speak() {
    if (lines.empty()) return;
    lastLine =
        (lastLine + static_cast<std::size_t>(engine().effectsRandom.whole(1, static_cast<int>(lines.size())))) % lines.size();
    say(lines[lastLine]);
}

void PetController::say(std::string_view line) {
    constexpr float READING_TIME = 3.5f;
    showDilog(line);
    SoundManager::play(ScreenSoundKeys::PET_SPEAKS);
    speaking.stop();
    speaking = start(speakFor(READING_TIME));
}

Routine PetController::speakFor(float duration) {
    co_await seconds(duration);
    hideDilog();
}

void SmartInteractComponent::describe(Description<SmartInteractComponent>& d) {
    using S = SmartInteractComponent;
    d.fields<&S::petAnimator, &S::assetAnimators, &S::petParametrName, &S::assetParametrNames, &S::interact>()
        .operations<&S::startInteraction>();
}

void SmartInteractComponent::update(float) {
    if (!std::exchange(interact, false)) return;
    if (petAnimator) petAnimator->set(petParametrName, true);
    for (std::size_t i = 0; i < assetAnimators.size() && i < assetParametrNames.size(); ++i)
        if (assetAnimators[i]) assetAnimators[i]->set(assetParametrNames[i], true);
}
