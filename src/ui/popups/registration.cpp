/*
 * Registers the component classes of the popups, their parts and their managers, each under a name
 * equal to its class name. The popup manager also uses these names when it logs a popup that does
 * not occur exactly once.
 */
#include "app/registration.h"

#include "engine/templates.h"
#include "ui/popups/account_popups.h"
#include "ui/popups/booster_sale_popup.h"
#include "ui/popups/booster_slots.h"
#include "ui/popups/buy_booster_popup.h"
#include "ui/popups/comes_in_turn.h"
#include "ui/popups/popup_managers.h"
#include "ui/popups/show_rewards_popup.h"
#include "ui/popups/small_popups.h"
#include "ui/popups/start_level_popup.h"
#include "ui/popups/start_level_target.h"

// A new component class of this folder needs its own line here. BasePopup stands before the popups
// built on it, and SimplePopupManager before BasePopupManager; keep a base ahead of its
// subclasses.
void registerUiPopups() {
    registerComponent<BasePopup>("BasePopup");
    registerComponent<LoadingScreen>("LoadingScreen");
    registerComponent<NoInternetConnectionPopup>("NoInternetConnectionPopup");
    registerComponent<MessagePopup>("MessagePopup");
    registerComponent<ComingSoonPopup>("ComingSoonPopup");
    registerComponent<ErrorPopup>("ErrorPopup");
    registerComponent<WarningPopup>("WarningPopup");
    registerComponent<AccountConflict::ConflictPanel>("ConflictPanel");
    registerComponent<AccountConflictPopup>("AccountConflictPopup");
    registerComponent<MandatoryUpdatePopup>("MandatoryUpdatePopup");
    registerComponent<RatePopup>("RatePopup");
    registerComponent<LevelOfFunPopup>("LevelOfFunPopup");
    registerComponent<ShowRewardsPopup>("ShowRewardsPopup");
    registerComponent<PopupItemSizeCounter>("PopupItemSizeCounter");
    // Abstract, since offer and tryToBuy are pure, but listed all the same: BuyBoosterPopup names
    // it as its base in describe.
    registerComponent<BoosterSalePopup>("BoosterSalePopup");
    registerComponent<BuyBoosterPopup>("BuyBoosterPopup");
    registerComponent<StartLevelBooster>("StartLevelBooster");
    registerComponent<BasePopupWithBoosters>("BasePopupWithBoosters");
    registerComponent<StartLevelPopup>("StartLevelPopup");
    registerComponent<StartLevelTarget>("StartLevelTarget");
    registerComponent<ComesInTurn>("ComesInTurn");
    registerComponent<SimplePopupManager>("SimplePopupManager");
    registerComponent<BasePopupManager>("BasePopupManager");
}
