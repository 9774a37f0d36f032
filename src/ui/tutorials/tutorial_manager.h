// Runs a level's tutorial: each step when the board has come to rest, the next one when it is done. A retry begins anew.
#pragma once

#include "ui/tutorials/tutorial_table.h"

class TutorialManager : public Component, public ITutorialManager {
public:
    static inline bool enableTutorial = true; // read when an attempt begins

    void initialize(ILevelController& levelController, IGamefieldLocker& gamefieldLocker) override;
    void runStepsForLevel(int level) override;
    BaseTutorialStep* getCurrentTutorialStep() const override { return index < steps.size() ? steps[index].get() : nullptr; }
    const TaughtStep* getAwaitedStep() const { return isRunning() ? &taught[index] : nullptr; } // none: the player is free

protected:
    void update(float dt) override;
    void disabled() override { forget(); }

private:
    void runCurrentStep();
    void showCurrentStep();
    void onCurrentStepPassedOver();
    void onCurrentStepComplete();
    void goOn();
    void finish();
    void forget();
    void setHintsEnabled(bool enabled) const;
    void showPopup(const TaughtStep& words, const BaseTutorialStep& step);
    void hidePopup();

    std::optional<TutorialTools> tools;
    std::span<const TaughtStep> taught; // what the steps are made from
    std::vector<std::unique_ptr<BaseTutorialStep>> steps;
    std::size_t index = 0;
    enum class Stage { WAITS, STARTED, SHOWN, PASSED_OVER } stage = Stage::WAITS; // of the current step
    bool isRunning() const { return stage != Stage::WAITS; }
    float restedFor = 0; // seconds
    Vec2 shownOn;        // the screen's size
    Event<void()> onTutorialPopupClick;
};
