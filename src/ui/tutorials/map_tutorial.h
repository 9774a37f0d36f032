#pragma once

#include "core/types.h"
#include "engine/object.h"

class BottomMapPanel;
class StartLevelPopup;

// On the map of a player's first level: before it begins, its popup shows how boosters are taken along.
class MapTutorialRunner : public Component {
public:
    static void describe(Description<MapTutorialRunner>& d);
    Ref<Object> mapTutorialPopup;
    Ref<StartLevelPopup> startLevelPopup;
    Ref<BottomMapPanel> bottomMapPanel;

protected:
    void enabled() override;
    void disabled() override;

private:
    void onPlayButtonClicked();
    void onStartLevelPopupAppear();
    void onChangedBoosterState(PreGameBoosterTypes type, bool isOn);
    void show(bool isTaught);

    bool isShownAlready = false; // in this visit of the map
    bool isShowing = false;      // until the booster is switched on, also when the popup before the level is closed
};
