#pragma once

#include "engine/widgets.h"

class SettingsPanel : public Component { // sound and music, out of the gear; a tap elsewhere closes it
public:
    static void describe(Description<SettingsPanel>& d);
    Ref<Toggle> soundToggle, musicToggle; // on: muted
    void changeSettingsPanelViewState();  // the gear
    void onButtonWasClicked();            // one of its own buttons: told at the press, for a slow tap takes long
    void disableSettingPanel();
    bool isOpen() const;

protected:
    void created() override;
    void update(float) override;

private:
    Routine waitAuth();
    Routine handleClickAfterWait();
    double buttonPressed = -1; // when the last one was
    bool isPopupOpen = false;
};
