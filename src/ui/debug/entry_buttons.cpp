/*
 * Shows and hides the developers' panels by switching objects active or inactive.
 * DeveloperAccess::isOpen is read each time the entry button is enabled, so it has to be set
 * before the first one appears.
 */
#include "ui/debug/entry_buttons.h"

#include "engine/templates.h"

void ShowDebugPanelButton::enabled() {
    if (!DeveloperAccess::isOpen) object().setActive(false);
}

void DebugPanelButton::describe(Description<DebugPanelButton>& d) {
    d.fields<&DebugPanelButton::debugPanel>().operations<&DebugPanelButton::onButtonClicked>();
}

void DebugPanelButton::started() { debugPanel->setActive(false); }
void DebugPanelButton::onButtonClicked() { debugPanel->setActive(!debugPanel->isActiveItself()); }

void DeveloperPanel::describe(Description<DeveloperPanel>& d) { d.operations<&DeveloperPanel::onBackClicked>(); }
void DeveloperPanel::onBackClicked() { object().setActive(false); }
