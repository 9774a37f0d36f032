/*
 * Decides whether developer access is open and registers the debug components with the engine. The
 * flag is set first, because ShowDebugPanelButton and LogConsole read it when they come to life.
 * Registration itself doesn't depend on the environment: each type is known in every build, and
 * those two remove or hide themselves where access is closed.
 */
#include "app/registration.h"

#include "core/application_constants.h"
#include "engine/templates.h"
#include "ui/debug/level_panels.h"
#include "ui/debug/overlays.h"
#include "ui/debug/progress_panel.h"
#include "ui/debug/refill_panels.h"

void registerUiDebug() {
    using ApplicationConstants::ENV;
    // Only DEV and LOCAL open it; another environment gives false.
    DeveloperAccess::isOpen = ENV == Environment::DEV || ENV == Environment::LOCAL;

    registerComponent<ShowDebugPanelButton>("ShowDebugPanelButton");
    registerComponent<DebugPanelButton>("DebugPanelButton");
    registerComponent<DeveloperPanel>("DeveloperPanel");
    registerComponent<GameUI_Debug>("GameUI_Debug");
    registerComponent<GameUI_ButtonsPanel>("GameUI_ButtonsPanel");
    registerComponent<GameUI_GemsDebugPanel>("GameUI_GemsDebugPanel");
    registerComponent<GameUI_LevelDebugPanel>("GameUI_LevelDebugPanel");
    registerComponent<ConfirmDebugPanel>("ConfirmDebugPanel");
    registerComponent<MapDebugPanel>("MapDebugPanel");
    registerComponent<LevelChooser>("LevelChooser");
    registerComponent<TestAnimationPanel>("TestAnimationPanel");
    registerComponent<TestDebugPanelSwitcher>("TestDebugPanelSwitcher");
    registerComponent<TestAlgorithmPanel>("TestAlgorithmPanel");
    registerComponent<TestAlgoMovesAndTargets>("TestAlgoMovesAndTargets");
    registerComponent<TestLevelAndPlayerDataPanel>("TestLevelAndPlayerDataPanel");
    registerComponent<EnableDisableAlgorithmLogs>("EnableDisableAlgorithmLogs");
    // The one name here that differs from its class: the console is registered as "Log".
    registerComponent<LogConsole>("Log");
    registerComponent<FPSView>("FPSView");
}
