#include "app/registration.h"

#include "engine/templates.h"
#include "ui/level/buy_in_game_booster_popup.h"
#include "ui/level/combo_message.h"
#include "ui/level/game_manager.h"
#include "ui/level/game_ui_manager.h"
#include "ui/level/in_game_booster_button.h"
#include "ui/level/lost_level_popups.h"
#include "ui/level/settings_panel.h"
#include "ui/level/show_targets_popup.h"
#include "ui/level/side_panels.h"
#include "ui/level/tutorial_popup.h"
#include "ui/level/win_flow.h"

void registerUiLevel() {
    registerComponent<GameManager>("GameManager");
    registerComponent<GameUIManager>("GameUIManager");
    registerComponent<GameUI_Popups>("GameUI_Popups");
    registerComponent<GameUI_Targets>("GameUI_Targets");
    registerComponent<GameUI_OtherElements>("GameUI_OtherElements");
    registerComponent<GameUI_WinFlow>("GameUI_WinFlow");
    registerComponent<CoinReciever>("CoinReciever");
    registerComponent<StarRecieverOnWinPopup>("StarRecieverOnWinPopup");
    registerComponent<WinPopup>("WinPopup");
    registerComponent<OutOfMovesReward>("OutOfMovesReward");
    registerComponent<PreFailPopup>("PreFailPopup");
    registerComponent<FailLevelPopup>("FailLevelPopup");
    registerComponent<ExitLevelPopup>("ExitLevelPopup");
    registerComponent<LeftPanel>("LeftPanel");
    registerComponent<RightPanel>("RightPanel");
    registerComponent<InGameBoosterButton>("InGameBoosterButton");
    registerComponent<LeftPanelTarget>("LeftPanelTarget");
    registerComponent<ComboMessage>("ComboMessage");
    registerComponent<SettingsPanel>("SettingsPanel");
    registerComponent<BuyInGameBoosterPopup>("BuyInGameBoosterPopup");
    registerComponent<ShowTargetsPopup>("ShowTargetsPopup");
    registerComponent<TargetElement>("TargetElement");
    registerComponent<TutorialPopup>("TutorialPopup");
}
