#pragma once

#include "core/types.h"
#include "engine/object.h"

class BottomMapPanel;
class StartLevelPopup;

// On the map of a player's first level: before it begins, its popup shows how boosters are taken along.
class MapTutorialRunner : public Component {
public:
    static void describe(Description<MapTutorialRunner>& d);
    Ref<Object> mapTutorialPopup; // beside the popup before the level, until the booster is switched on
    Ref<StartLevelPopup> startLevelPopup;
    Ref<BottomMapPanel> bottomMapPanel;

protected:
    void created() override;
    void update(float dt) override;

private:
    void onPlayButtonClicked();
    void onStartLevelPopupAppear();
    void onChangedBoosterState(PreGameBoosterTypes type, bool isOn);

    bool isShownAlready = false;                      // in this visit of the map
    bool isTeaching = false, areBoostersSeen = false; // in the popup before the level
};
