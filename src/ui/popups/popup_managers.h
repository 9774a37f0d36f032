// The popups of a scene wait below the object of its manager, one of each class.
#pragma once

#include "core/screen_popups.h"
#include "ui/popups/base_popup.h"

class SimplePopupManager : public Component {
public:
    template <class T> T* showPopup() { return dynamic_cast<T*>(showPopup(typeOf<T>())); } // none when the scene has none
    template <class T> void hidePopup() { hidePopup(typeOf<T>()); }
    BasePopup* showPopup(Type popup);
    void hidePopup(Type popup); // as its close button does

protected:
    virtual void open(BasePopup& popup);
    virtual void signOnPopup(BasePopup&) {}
    virtual void unsignOnPopup(BasePopup&) {}

private:
    BasePopup* find(Type popup) const;
};

class IShopPopup { // what the manager asks of the shop, a popup like the others
public:
    virtual ~IShopPopup() = default;
    virtual void setWaiting(bool isWaiting) = 0; // for the store's answer
};
class IShopManager {
public:
    virtual ~IShopManager() = default;
    Event<void()> onInitialized;
    virtual bool isShopInitialized() const = 0;
};

// Adds the loading screen, messages, the way to the shop and back, and the wallet above popups.
class BasePopupManager : public SimplePopupManager, public IScreenPopups {
public:
    Event<void(bool withLives)> showFakeTopPanel; // a copy of the wallet, shining above the popups
    Event<void()> hideFakeTopPanel;

    bool isAnyOpen() const override;
    void setupLoadingScreen(bool state) override;
    void showNoInternetConnection() override;
    void showErrorPopup(std::string_view errorText, const ProductData* productData) override;
    void showMandatoryUpdate() override;
    bool startProgressSelection(const PlayerData& localData, const PlayerData& remoteData,
                                std::function<void(bool isRemoteSelected)> onProgressSelected) override;
    void ShowStartLevelPopup(); // a second press closes it; a scene without it starts the level at once

protected:
    void enabled() override;
    void disabled() override;
    void open(BasePopup& popup) override; // the shop only with a connection
    void signOnPopup(BasePopup& popup) override;
    void unsignOnPopup(BasePopup& popup) override;

private:
    BasePopup* shopPopup() const;
    void openShop(BasePopup& shop);
    void onShopInitialized();
    void onShowShopPopup(BasePopup& popup);
    void onBuyBoosterClicked(PreGameBoosterTypes type);
    void onShowFakeWalletBar(BasePopup& popup);
    void onHideFakeWalletBar(BasePopup& popup);
    const BasePopup* popupWithWallet() const; // the foremost of those open
    void onShopClosed();                      // or the message that there is no way to it

    Ref<BasePopup> previousPopup; // led to the shop, and comes back after it
};
