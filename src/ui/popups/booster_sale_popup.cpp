/*
 * Fills a sale popup from its subclass's offer and carries out the purchase. The offer is asked
 * for anew at each showing and each press. A failed tryToBuy leads to the shop; a successful one
 * is reported, passed to onBought and closes the popup.
 */
#include "ui/popups/booster_sale_popup.h"

#include "core/app_services.h"
#include "core/server_services.h"
#include "core/session.h"
#include "engine/resources.h"
#include "engine/templates.h"
#include "engine/text.h"

void BoosterSalePopup::describe(Description<BoosterSalePopup>& d) {
    using P = BoosterSalePopup;
    d.is<BasePopup>()
        .fields<&P::boosterImage, &P::headerLabel, &P::messageLabel, &P::countLabel, &P::priceLabel>()
        .operations<&P::OnBuyClicked>();
}

void BoosterSalePopup::setContentData() {
    const Offer shown = offer();
    boosterImage->picture = resources::picture(shown.booster.picture);
    headerLabel->text = shown.booster.header;
    messageLabel->text = shown.booster.message;
    countLabel->text = concat("x", shown.count);
    priceLabel->text = std::to_string(shown.price);
    showFakeWalletBar(*this);
}

void BoosterSalePopup::OnBuyClicked() {
    // Ignores a press while the popup is already leaving, which would otherwise buy again.
    if (!isOpen()) return;
    // Kept from before tryToBuy, so the report and onBought share the terms that the player
    // accepted.
    const Offer bought = offer();
    if (!tryToBuy()) {
        hide();
        return showShopPopup(*this);
    }
    const bool isInLevel = service<ISceneDataManager>().currentScene == Scenes::GameScene;
    service<IGameOfWhalesManager>().convertingEvent({{"coins", -bought.price}, {std::string(bought.booster.name), bought.count}},
                                                    isInLevel ? "game" : "shop");
    onBought(bought);
    onCloseClicked();
}
