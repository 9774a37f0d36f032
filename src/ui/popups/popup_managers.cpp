/*
 * Shows and hides the popups of a scene and answers what they ask for. SimplePopupManager finds a
 * popup by class, signs on to its events and activates it; BasePopupManager adds the handlers for
 * the wallet, the booster sale and the shop. Some handlers remove themselves when called and are
 * added again by the next open. The trip to the shop is remembered in previousPopup, which
 * onShopClosed opens again, whether the shop or the message about the connection was closed.
 */
#include "ui/popups/popup_managers.h"

#include "core/app_services.h"
#include "core/product.h"
#include "core/profile_services.h"
#include "core/server_services.h"
#include "core/session.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/popups/account_popups.h"
#include "ui/popups/buy_booster_popup.h"
#include "ui/popups/small_popups.h"
#include "ui/popups/start_level_popup.h"

#include <algorithm>

namespace {

// Falls back to the name from the type information for a class that was not registered.
std::string_view nameOf(Type popup) {
    const ComponentClass* known = componentClass(*popup.exact);
    return known ? std::string_view(known->name) : popup.exact->name();
}

}

// Showing and hiding

BasePopup* SimplePopupManager::find(Type popup) const { return dynamic_cast<BasePopup*>(object().find(popup)); }

BasePopup* SimplePopupManager::showPopup(Type type) {
    BasePopup* popup = find(type);
    if (popup) open(*popup);
    // A scene should hold exactly one popup of each class. The check comes after opening, so a
    // double is logged but the one that was found is still shown.
    const auto count = std::ranges::count_if(object().findAll<BasePopup>(), [&](BasePopup* one) { return type.fits(*one); });
    if (count != 1) engine().log.error(concat("[SimplePopupManager] ", nameOf(type), " occurs more that once [", count, "]"));
    return popup;
}

void SimplePopupManager::open(BasePopup& popup) {
    // Listening starts before the popup is activated, because setContentData may already ask for
    // the wallet.
    signOnPopup(popup);
    popup.reopen();
    popup.object().setActive(true);
}

void SimplePopupManager::hidePopup(Type type) {
    BasePopup* popup = find(type);
    if (!popup) return;
    popup->onCloseClicked(); // it may still ask for the wallet to go
    unsignOnPopup(*popup);
}

// Asks isActive and not isOpen, so a popup still counts until its leaving is over.
bool BasePopupManager::isAnyOpen() const { return std::ranges::any_of(object().findAll<BasePopup>(), &BasePopup::isActive); }

void BasePopupManager::showNoInternetConnection() { showPopup<NoInternetConnectionPopup>(); }

void BasePopupManager::setupLoadingScreen(bool state) {
    // Switched directly and not through open, so the manager does not sign on to its events.
    auto* screen = object().find<LoadingScreen>();
    if (!screen) return;
    screen->reopen();
    screen->object().setActive(state);
}

void BasePopupManager::showErrorPopup(std::string_view errorText, const ProductData* productData) {
    auto* popup = object().find<ErrorPopup>();
    if (errorText == ErrorPopup::PURCHASE_COMPLETE_MSG && productData && productData->productType == GameProductType::SHOP_ITEM) {
        // Looked up before the message is shown, while the popup that sold the item is still the
        // one to ask. A seller with COINS gives a wallet without lives; no seller gives one with
        // lives.
        const BasePopup* seller = popupWithWallet(); // none: one of the lobby's pages, below the whole wallet
        showFakeTopPanel(!seller || seller->wallet() == BasePopup::Wallet::COINS_AND_LIVES);
    }
    if (popup) popup->setText(errorText);
    showPopup<ErrorPopup>();
}

void BasePopupManager::showMandatoryUpdate() { showPopup<MandatoryUpdatePopup>(); }

bool BasePopupManager::startProgressSelection(const PlayerData& localData, const PlayerData& remoteData,
                                              std::function<void(bool isRemoteSelected)> onProgressSelected) {
    auto* popup = showPopup<AccountConflictPopup>();
    if (popup) popup->setupAccounConflictPopup(localData, remoteData, std::move(onProgressSelected));
    // False when the scene has no such popup; onProgressSelected is then not passed on, and the
    // caller has to decide without the player.
    return popup;
}

// To a level

void BasePopupManager::ShowStartLevelPopup() {
    const LevelID level = service<ILevelProgression>().getCurrentLevelId();
    // The range is checked first, so a level past the last one is not loaded. With 100 levels,
    // level 101 goes straight to the branch below.
    const bool isThere = level.id <= service<ILevelProgression>().getMaxLevel().id && service<ILevelLoader>().load(level);
    if (!isThere) {
        service<ILevelsDownloader>().askForMissing(level.id); // it may be damaged, or was cleared from the cache
        return static_cast<void>(showPopup<ComingSoonPopup>());
    }
    auto* popup = object().find<StartLevelPopup>();
    if (!popup) return service<ISceneDataManager>().LoadScene(Scenes::GameScene);
    if (popup->isOpen())
        popup->onCloseClicked();
    else
        open(*popup);
}

// What popups ask for

void BasePopupManager::signOnPopup(BasePopup& popup) {
    unsignOnPopup(popup); // one that was closed by its own button is still listened to
    popup.showShopPopup.add(this, &BasePopupManager::onShowShopPopup);
    popup.showFakeWalletBar.add(this, &BasePopupManager::onShowFakeWalletBar);
    popup.hideFakeWalletBar.add(this, &BasePopupManager::onHideFakeWalletBar);
    popup.onBuyBoosterClick.add(this, &BasePopupManager::onBuyBoosterClicked);
}

// Has to name the same four events as signOnPopup. Some may be gone already, since handlers remove
// themselves.
void BasePopupManager::unsignOnPopup(BasePopup& popup) {
    popup.showShopPopup.remove(this, &BasePopupManager::onShowShopPopup);
    popup.showFakeWalletBar.remove(this, &BasePopupManager::onShowFakeWalletBar);
    popup.hideFakeWalletBar.remove(this, &BasePopupManager::onHideFakeWalletBar);
    popup.onBuyBoosterClick.remove(this, &BasePopupManager::onBuyBoosterClicked);
}

void BasePopupManager::onBuyBoosterClicked(PreGameBoosterTypes type) {
    // The type goes in before the popup is shown, because its content is built from offer, which
    // reads it.
    if (auto* sale = object().find<BuyBoosterPopup>()) sale->setup(type);
    showPopup<BuyBoosterPopup>();
}

void BasePopupManager::onShowFakeWalletBar(BasePopup& popup) { // once for each showing
    popup.showFakeWalletBar.remove(this, &BasePopupManager::onShowFakeWalletBar);
    if (popup.wallet() != BasePopup::Wallet::NONE) showFakeTopPanel(popup.wallet() == BasePopup::Wallet::COINS_AND_LIVES);
}

const BasePopup* BasePopupManager::popupWithWallet() const {
    const BasePopup* foremost = nullptr;
    // The last match wins, so the order of findAll decides which is foremost. A popup that is
    // already leaving is passed over.
    for (const BasePopup* popup : object().findAll<BasePopup>())
        if (popup->isOpen() && popup->wallet() != BasePopup::Wallet::NONE) foremost = popup;
    return foremost;
}

void BasePopupManager::onHideFakeWalletBar(BasePopup& popup) {
    popup.hideFakeWalletBar.remove(this, &BasePopupManager::onHideFakeWalletBar);
    // If a popup with COINS closes above one with COINS_AND_LIVES, the wallet stays and is shown
    // with lives again.
    if (const BasePopup* next = popupWithWallet()) // which needs it still
        showFakeTopPanel(next->wallet() == BasePopup::Wallet::COINS_AND_LIVES);
    else
        hideFakeTopPanel();
}

// To the shop and back

BasePopup* BasePopupManager::shopPopup() const { return dynamic_cast<BasePopup*>(object().find<IShopPopup>()); }

void BasePopupManager::enabled() {
    if (BasePopup* shop = shopPopup()) shop->closeCallback.add(this, &BasePopupManager::onShopClosed);
    if (auto* message = object().find<NoInternetConnectionPopup>())
        message->closeCallback.add(this, &BasePopupManager::onShopClosed);
}

void BasePopupManager::disabled() {
    if (BasePopup* shop = shopPopup()) shop->closeCallback.remove(this, &BasePopupManager::onShopClosed);
    if (auto* message = object().find<NoInternetConnectionPopup>())
        message->closeCallback.remove(this, &BasePopupManager::onShopClosed);
}

// Every way of showing the shop passes here, showPopup included, so none skips the check of the
// connection.
void BasePopupManager::open(BasePopup& popup) {
    if (dynamic_cast<IShopPopup*>(&popup))
        openShop(popup);
    else
        SimplePopupManager::open(popup);
}

void BasePopupManager::openShop(BasePopup& shop) {
    const auto* connection = serviceIfAny<IConnectionChecker>();
    // previousPopup is left as it is, so closing this message brings back the popup that led here.
    if (!connection || !connection->hasConnection) return static_cast<void>(showPopup<NoInternetConnectionPopup>());
    auto* store = serviceIfAny<IShopManager>();
    const bool isWaiting = store && !store->isShopInitialized();
    if (isWaiting) {
        // The shop may be opened several times before the store answers; removing first keeps a
        // single listener.
        store->onInitialized.remove(this, &BasePopupManager::onShopInitialized);
        store->onInitialized.add(this, &BasePopupManager::onShopInitialized);
    }
    dynamic_cast<IShopPopup&>(shop).setWaiting(isWaiting);
    // Calls the base version by name, as the virtual open would lead back into openShop without
    // end.
    SimplePopupManager::open(shop);
}

void BasePopupManager::onShopInitialized() {
    service<IShopManager>().onInitialized.remove(this, &BasePopupManager::onShopInitialized);
    BasePopup* shop = shopPopup();
    // The shop may have been closed while the store was starting. Nothing is lost then, since
    // openShop works out the waiting state anew.
    if (shop && shop->isActive()) dynamic_cast<IShopPopup&>(*shop).setWaiting(false);
}

void BasePopupManager::onShowShopPopup(BasePopup& popup) {
    hideFakeTopPanel();
    // Set before openShop, which may show the message about the connection instead. A popup that
    // does not return leaves the earlier value alone.
    if (popup.returnsAfterShop()) previousPopup = &popup;
    popup.showShopPopup.remove(this, &BasePopupManager::onShowShopPopup);
    if (BasePopup* shop = shopPopup()) openShop(*shop);
}

void BasePopupManager::onShopClosed() {
    // Emptied before opening, so one trip brings the popup back once. A shop that was not opened
    // from a returning popup closes to nothing.
    if (const Ref<BasePopup> popup = std::exchange(previousPopup, nullptr)) open(*popup);
}
