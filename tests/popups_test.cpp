// Popups: shown, filled, answered once, and the way to the shop and back.
#include "core/product.h"
#include "data_files.h"
#include "finger.h"
#include "level_services.h"
#include "ui/popups/popup_managers.h"
#include "ui/popups/small_popups.h"

#include <gtest/gtest.h>

namespace {

class BuyPopup : public BasePopup {
public:
    Wallet wallet() const override { return Wallet::COINS; }
    bool returnsAfterShop() const override { return true; }
    void setContentData() override {
        ++filled;
        showFakeWalletBar(*this);
        showFakeWalletBar(*this);
    }
    int filled = 0;
};
class Shop : public BasePopup, public IShopPopup {
public:
    Wallet wallet() const override { return Wallet::COINS; }
    void setWaiting(bool isWaiting) override { waits += isWaiting ? "waiting " : "ready "; }
    std::string waits;
};
struct Store : IShopManager {
    bool isReady = false;
    bool isShopInitialized() const override { return isReady; }
};

class PopupsTest : public DataFileTest {
protected:
    PopupsTest() : services(nullptr) {
        registerComponent<BuyPopup>("BuyPopup");
        registerComponent<Shop>("Shop");
        services.server.isAuthProcessComplete = true;
        session.serviceLocator->registerService<IConnectionChecker>(&connection);
        session.serviceLocator->registerService<IShopManager>(&store);
        file("Prefabs/T/Popups", R"({ "Canvas": {}, "Rect": {}, "BasePopupManager": {}, "children": [
            { "name": "Beneath", "Rect": { "sizeDelta": [4000, 4000] }, "Sprite": { "catchesTouches": true }, "Button": {} },
            { "use": "Prefabs/UI/Popup", "name": "Buy", "BuyPopup": {} }, { "use": "Prefabs/UI/Popup", "name": "Shop", "Shop": {} },
            { "use": "Prefabs/UI/Popups/ErrorPopup" }, { "use": "Prefabs/UI/Popups/NoInternetConnectionPopup" },
            { "use": "Prefabs/UI/Popups/LoadingScreen" }, { "use": "Prefabs/UI/Popups/MessagePopup" } ] })");
        manager = instantiate("Prefabs/T/Popups")->get<BasePopupManager>();
        manager->showFakeTopPanel.add([this](bool withLives) { wallet += withLives ? "lives " : "coins "; });
        manager->hideFakeTopPanel.add([this] { wallet += "none "; });
        buy = manager->object().find<BuyPopup>();
        shop = manager->object().find<Shop>();
    }
    template <class T> bool isShown() const { return manager->object().find<T>()->object().isActive(); }

    LevelServices services;
    GameSession& session = *GameSession::Instance();
    IConnectionChecker connection;
    Store store;
    BasePopupManager* manager;
    BuyPopup* buy;
    Shop* shop;
    std::string wallet; // what was shown of it above the popups
};

}

TEST_F(PopupsTest, AreFilledAtEachShowingOnceThePlayerIsKnown) {
    services.server.isAuthProcessComplete = false;
    EXPECT_EQ(manager->showPopup<BuyPopup>(), buy);
    app.run(1);
    EXPECT_EQ(buy->filled, 0);
    services.server.isAuthProcessComplete = true;
    app.run(1);
    EXPECT_EQ(buy->filled, 1);
    EXPECT_EQ(wallet, "coins ") << "asked for twice, shown once";

    manager->hidePopup<BuyPopup>();
    app.run(.5f);
    EXPECT_FALSE(isShown<BuyPopup>());
    manager->showPopup<BuyPopup>();
    app.run(.5f);
    EXPECT_EQ(buy->filled, 2);
    EXPECT_EQ(manager->showPopup<RatePopup>(), nullptr);
    EXPECT_TRUE(app.log.has("[SimplePopupManager] RatePopup occurs more that once [0]"));
}

TEST_F(PopupsTest, AreAnsweredOnce) {
    int bought = 0, declined = 0;
    buy->successCallback.add([&] { ++bought; });
    buy->closeCallback.add([&] { ++declined; });
    manager->showPopup<BuyPopup>();
    app.run(.5f);
    buy->onSuccessClicked();
    buy->onSuccessClicked();
    app.step(.05f);
    buy->onCloseClicked();
    app.run(.5f);
    EXPECT_EQ(bought, 1);
    EXPECT_EQ(declined, 0);
    EXPECT_FALSE(isShown<BuyPopup>());
}

TEST_F(PopupsTest, TakeNoTouchesWhileTheyLeave) {
    Object::create("Main Camera").add<Camera>();
    manager->showErrorPopup("No", nullptr);
    app.run(.6f);
    auto& ok = *manager->object().find<ErrorPopup>()->object().find<Button>();
    int taps = 0, beneath = 0;
    ok.clicked.add([&] { ++taps; });
    manager->object().find<Button>()->clicked.add([&] { ++beneath; });
    for (int i = 0; i < 3; ++i) tap(app, ok.object().position(), .1f), app.run(.05f);
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(beneath, 0) << "the third comes when it has just gone";
    app.run(.5f);
    tap(app, ok.object().position());
    EXPECT_EQ(beneath, 1);
}

TEST_F(PopupsTest, OneThatIsAskedForWhileItLeavesStays) {
    for (const float leavesFor : {0.f, .1f}) {
        manager->showErrorPopup("Purchase is unavailable.", nullptr);
        app.run(.5f);
        manager->hidePopup<ErrorPopup>();
        if (leavesFor > 0) app.step(leavesFor);
        manager->showErrorPopup("No", nullptr);
        app.run(1);
        ASSERT_TRUE(isShown<ErrorPopup>());
        Object& panel = *manager->object().find<ErrorPopup>()->object().children().front();
        EXPECT_EQ(panel.get<Fade>()->alpha, 1);
        EXPECT_EQ(panel.localScale(), Vec3(1, 1, 1));
        manager->hidePopup<ErrorPopup>();
        app.run(1);
        EXPECT_FALSE(isShown<ErrorPopup>()) << "and leaves when it is closed again";
    }
}

TEST_F(PopupsTest, BoughtCoinsAreSeenInTheWallet) {
    const ProductData coins{.productType = GameProductType::SHOP_ITEM}, starterPack{.productType = GameProductType::STARTER_PACK};
    manager->showErrorPopup("Purchase complete", &starterPack);
    manager->showErrorPopup("Purchase is unavailable.", &coins);
    EXPECT_EQ(wallet, "");
    manager->showErrorPopup("Purchase complete", &coins);
    EXPECT_EQ(wallet, "coins ");
    EXPECT_EQ(manager->object().find<ErrorPopup>()->description->text, "Purchase complete");
    manager->hidePopup<ErrorPopup>();
    EXPECT_EQ(wallet, "coins none ");

    wallet.clear();
    connection.hasConnection = store.isReady = true;
    manager->showPopup<Shop>();
    manager->showErrorPopup("Purchase complete", &coins);
    manager->hidePopup<ErrorPopup>();
    EXPECT_EQ(wallet, "coins coins ") << "they go on shining above the shop";
}

TEST_F(PopupsTest, TheLoadingScreenGoesHoweverItCame) {
    manager->setupLoadingScreen(true);
    manager->setupLoadingScreen(false);
    EXPECT_FALSE(isShown<LoadingScreen>());
    manager->showPopup<LoadingScreen>();
    manager->hidePopup<LoadingScreen>(); // refused at once
    app.run(1);
    EXPECT_FALSE(isShown<LoadingScreen>());
    manager->showPopup<LoadingScreen>();
    app.run(1);
    manager->hidePopup<LoadingScreen>();
    manager->setupLoadingScreen(true);
    app.run(1);
    EXPECT_TRUE(isShown<LoadingScreen>());
    session.onPurchaseError("The store is closed.");
    EXPECT_FALSE(isShown<LoadingScreen>());
    EXPECT_EQ(manager->object().find<ErrorPopup>()->description->text, "The store is closed.");

    manager->object().destroyNow();
    session.showLoadingScreen(); // a scene without popups shows nothing
    session.onPurchaseError("The store is closed.");
}

TEST_F(PopupsTest, ThePopupThatLedToTheShopComesBack) {
    connection.hasConnection = true;
    const auto askForShop = [this] {
        manager->showPopup<BuyPopup>();
        app.run(.5f);
        buy->showShopPopup(*buy);
        buy->onSuccessClicked();
        app.run(.5f);
    };
    askForShop();
    EXPECT_TRUE(isShown<Shop>() && !isShown<BuyPopup>());
    EXPECT_EQ(shop->waits, "waiting ");
    store.onInitialized();
    store.onInitialized();
    EXPECT_EQ(shop->waits, "waiting ready ");
    shop->onCloseClicked();
    app.run(.5f);
    EXPECT_TRUE(isShown<BuyPopup>() && !isShown<Shop>());

    buy->onCloseClicked();
    app.run(.5f);
    manager->showPopup<Shop>();
    shop->onCloseClicked();
    app.run(.5f);
    store.isReady = true;
    store.onInitialized(); // while it is closed
    manager->showPopup<Shop>();
    EXPECT_TRUE(shop->waits.ends_with("ready "));
    app.run(.5f);
    wallet.clear();
    shop->onCloseClicked();
    EXPECT_EQ(wallet, "none ") << "nothing comes back by itself";
    app.run(.5f);
    EXPECT_FALSE(isShown<BuyPopup>());

    connection.hasConnection = false;
    askForShop();
    EXPECT_TRUE(isShown<NoInternetConnectionPopup>() && !isShown<Shop>());
    manager->hidePopup<NoInternetConnectionPopup>();
    app.run(.5f);
    EXPECT_TRUE(isShown<BuyPopup>());
}

TEST_F(PopupsTest, ALongMessageScrollsAndTheNextOneBeginsAtItsTop) {
    Object::create("Main Camera").add<Camera>();
    const auto& popup = *manager->showPopup<MessagePopup>();
    for (int i = 0; i < 100; ++i) popup.words->text += "Dear players! ";
    app.run(2);
    const Vec2 middle = Camera::main()->toScreen(popup.view->object().position());
    pointer::down(0, middle);
    app.step(1 / 30.f);
    pointer::move(0, middle + Vec2{0, 200});
    app.step(1 / 30.f);
    EXPECT_LT(popup.view->place().y, 1);
    EXPECT_GT(popup.view->place().y, 0) << "there is more";
    pointer::up(0, middle);
    manager->hidePopup<MessagePopup>();
    manager->showPopup<MessagePopup>();
    app.run(2);
    EXPECT_EQ(popup.view->place().y, 1);
}
