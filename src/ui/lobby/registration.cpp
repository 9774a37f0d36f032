/*
 * Registers the lobby's components with the engine, each under a string equal to its class name.
 * The calls take no data and hand nothing to one another. A concrete component of the lobby that
 * is to be known by name needs a line of its own here, and its header among the includes, since
 * the template needs the whole type.
 */
#include "app/registration.h"

#include "engine/templates.h"
#include "ui/lobby/level_map.h"
#include "ui/lobby/level_steps_popup.h"
#include "ui/lobby/map_panels.h"
#include "ui/lobby/page_layout.h"
#include "ui/lobby/root_scene.h"
#include "ui/lobby/settings_popup.h"
#include "ui/lobby/transition_scene_manager.h"
#include "ui/lobby/transition_ui.h"

void registerUiLobby() {
    registerComponent<RootScene>("RootScene");
    registerComponent<PreloaderBar>("PreloaderBar");
    registerComponent<TransitionSceneManager>("TransitionSceneManager");
    registerComponent<TransitionUIManager>("TransitionUIManager");
    registerComponent<TransitionGUIManager>("TransitionGUIManager");
    registerComponent<TransitionPopupsManager>("TransitionPopupsManager");
    registerComponent<LevelStep>("LevelStep");
    registerComponent<LevelStepsPopup>("LevelStepsPopup");
    registerComponent<LevelMap>("LevelMap");
    registerComponent<MapLevel>("MapLevel");
    registerComponent<MapScroll>("MapScroll");
    registerComponent<BottomMapPanel>("BottomMapPanel");
    registerComponent<BottomLeftPartPanel>("BottomLeftPartPanel");
    registerComponent<PlayLevelButton>("PlayLevelButton");
    registerComponent<RowsFillWidth>("RowsFillWidth");
    registerComponent<NeedsRoom>("NeedsRoom");
    // FollowsScreen and OtherPlace have no line: each leaves a pure virtual method open, so no
    // object of them can be made, only of these classes that fill it in.
    registerComponent<PlaceOnPhones>("PlaceOnPhones");
    registerComponent<PlaceOnUnfolded>("PlaceOnUnfolded");
    registerComponent<SettingsPopup>("SettingsPopup");
    registerComponent<SettingsFacebookButton>("SettingsFacebookButton");
    registerComponent<SettingsRateButton>("SettingsRateButton");
    registerComponent<SettingsCommunityButton>("SettingsCommunityButton");
    registerComponent<SettingsSupportButton>("SettingsSupportButton");
}
