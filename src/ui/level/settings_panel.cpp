#include "ui/level/settings_panel.h"

#include "core/session.h"
#include "engine/pointer.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "ui/level/lost_level_popups.h"

namespace {
constexpr float TIME_TO_NOTICE_BUTTONS = .1f, TIME_TO_REMEMBER_BUTTON = .2f;
}

void SettingsPanel::describe(Description<SettingsPanel>& d) {
    d.needs<Animator>()
        .fields<&SettingsPanel::soundToggle, &SettingsPanel::musicToggle>()
        .operations<&SettingsPanel::changeSettingsPanelViewState, &SettingsPanel::onButtonWasClicked>();
}

void SettingsPanel::created() {
    ExitLevelPopup::exitPopupStatus.add(this, [this](bool isOpen) {
        isPopupOpen = isOpen;
        if (!isOpen) disableSettingPanel(); // whoever plays on wants to see the goals
    });
    start(waitAuth());
}

Routine SettingsPanel::waitAuth() {
    co_await until([] { return GameSession::Instance() && GameSession::Instance()->isAuthProcessComplete(); });
    soundToggle->setOn(GameSession::Instance()->soundsMute());
    musicToggle->setOn(GameSession::Instance()->musicMute());
}

bool SettingsPanel::isOpen() const { return get<Animator>()->state("Base") == "open"; }

void SettingsPanel::changeSettingsPanelViewState() {
    auto* animator = get<Animator>();
    if (isOpen()) return animator->setTrigger("hide");
    animator->resetTrigger("hide");
    animator->setTrigger("appear");
}

void SettingsPanel::disableSettingPanel() {
    get<Animator>()->resetTrigger("appear");
    if (isOpen()) get<Animator>()->setTrigger("hide");
}

void SettingsPanel::onButtonWasClicked() { buttonPressed = engine().clock.time; }

void SettingsPanel::update(float) {
    if (isOpen() && !isPopupOpen && pointer::pressBegan()) start(handleClickAfterWait());
}

Routine SettingsPanel::handleClickAfterWait() {
    co_await seconds(TIME_TO_NOTICE_BUTTONS);
    const bool wasButtonPressed = engine().clock.time - buttonPressed < TIME_TO_REMEMBER_BUTTON;
    if (isOpen() && !wasButtonPressed) changeSettingsPanelViewState();
}
