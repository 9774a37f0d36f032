#pragma once

#include "core/types.h"
#include "engine/object.h"

class BottomMapPanel;
class StartLevelPopup;

// On the map of a player's first level: before it begins, its popup shows how boosters are taken along.
class MapTutorialRunner : public Component {
public:
    static void describe(Description<MapTutorialRunner>& d);
    Ref<Object> mapTutorialPopup; // shown until the booster is switched on, also while the popup before the level is closed
    Ref<StartLevelPopup> startLevelPopup;
    Ref<BottomMapPanel> bottomMapPanel;

protected:
    void created() override;

private:
    void onPlayButtonClicked();
    void onStartLevelPopupAppear();
    void onChangedBoosterState(PreGameBoosterTypes type, bool isOn);

    bool isShownAlready = false; // in this visit of the map
};
