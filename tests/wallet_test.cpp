// The bar with lives, stars and coins, its copy above popups, and the popup that sells lives.
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "data_files.h"
#include "finger.h"
#include "prices.h"
#include "shop/shop_popup.h"
#include "ui/binding/data_bind_context.h"
#include "ui/popups/popup_managers.h"
#include "ui/wallet/more_lives_popup.h"
#include "ui/wallet/top_wallet_panel.h"

#include "app/registration.h"

#include <gtest/gtest.h>

namespace {

constexpr float FRAME = 1 / 30.f;
constexpr int PRICE = 900;

class WalletTest : public DataFileTest {
protected:
    WalletTest() {
        registerGame();
        Object::create("Main Camera").add<Camera>();
        GameSession::createInstance();
        app.run(.2f, FRAME);
        file("Prefabs/T/Screen", R"({ "Canvas": {}, "Rect": {}, "BasePopupManager": {}, "children": [
            { "use": "Prefabs/UI/Wallet/TopWalletPanel" }, { "use": "Prefabs/UI/Popups/MoreLivesPopup" },
            { "use": "Prefabs/UI/Shop/ShopPopup" } ] })");
        screen = instantiate("Prefabs/T/Screen");
        service<IModel>().getRootContext().setUIRoot(screen);
        service<IModel>().getRootContext().notifyAll();
        popups = screen->get<BasePopupManager>();
        wallet = screen->find<TopWalletPanel>();
        popup = screen->find<MoreLivesPopup>();
        popups->showFakeTopPanel.add([this](bool withLives) { wallet->showHideFakeTopPanel(true, withLives); });
        popups->hideFakeTopPanel.add([this] { wallet->showHideFakeTopPanel(false, false); });
    }
    ~WalletTest() override { GameSession::destroyInstance(); }

    void own(int lives, int freeCoins, int paidCoins) {
        while (service<ILivesManager>().getLives() > lives) service<ILivesManager>().removeLife();
        player().coins.setFreeCoins(freeCoins);
        player().coins.setPaidCoins(paidCoins);
    }
    static PlayerData& player() { return *service<IPlayerPersistenceManager>().player(); }
    bool isCopyShown() const { return wallet->coinsButton->get<Canvas>()->order == 4; }
    void wait(float seconds) { app.run(seconds, FRAME); }

    Object* screen;
    BasePopupManager* popups;
    TopWalletPanel* wallet;
    MoreLivesPopup* popup;
};

}

TEST_F(WalletTest, ShowsWhatThePlayerOwnsAtOnce) {
    own(5, 1000, 250);
    player().playerStarsManager.AddStars(7);
    EXPECT_EQ(wallet->coinsButton->textComponent->text, "1250");
    EXPECT_EQ(wallet->starsButton->textComponent->text, "7");
    wait(1.1f);
    EXPECT_EQ(wallet->livesButton->textComponent->text, "5");
    EXPECT_EQ(wallet->livesButton->livesTimerLabel->text, "Full");

    service<ILivesManager>().removeLife();
    wait(60);
    EXPECT_EQ(wallet->livesButton->textComponent->text, "4");
    EXPECT_EQ(wallet->livesButton->livesTimerLabel->text.substr(0, 4), "29:0");

    service<ILivesManager>().setUnlimitedLives(120);
    wait(1.1f);
    EXPECT_EQ(wallet->livesButton->textComponent->text, "");
    EXPECT_EQ(wallet->livesButton->livesTimerLabel->text, "119:59") << "minutes are never cut";
    EXPECT_EQ(wallet->livesButton->heartImage->picture->name, "heart_unlimited");
}

TEST_F(WalletTest, CoinsSpentWhileOthersFlyInAreNotForgotten) {
    own(4, 1000, 500);
    wallet->letCoinsFlyIn({}, 500);
    EXPECT_EQ(wallet->coinsButton->textComponent->text, "1000");
    wait(.8f);
    own(4, 100, 500);
    wait(1);
    EXPECT_EQ(wallet->coinsButton->textComponent->text, "600");
}

TEST_F(WalletTest, BoughtCoinsAreCountedAsTheyLand) {
    const auto shown = [&] { return std::stoi(wallet->coinsButton->textComponent->text); };
    own(5, 3200, 0);
    wallet->letCoinsFlyIn({}, 2000);
    wallet->showHideFakeTopPanel(true, false); // the offer has closed, the message is open still
    EXPECT_EQ(shown(), 1200);
    wait(1);
    const int landed = shown();
    EXPECT_GT(landed, 1200);
    own(5, 4200, 0);
    wallet->letCoinsFlyIn({}, 1000); // more of them, on the heels of the first
    EXPECT_EQ(shown(), landed);
    wait(.6f);
    EXPECT_EQ(shown(), 3200);
    wait(1);
    EXPECT_EQ(shown(), 4200);
}

TEST_F(WalletTest, TheTimeOfUnlimitedLivesStandsWhereTheyAreCounted) {
    own(5, 0, 0);
    const auto heightOf = [](const Text& text) { return text.object().position().y; };
    const Text &time = *wallet->livesButton->livesTimerLabel, &count = *wallet->livesButton->textComponent;
    const float below = heightOf(time), inField = heightOf(count);
    service<ILivesManager>().setUnlimitedLives(1);
    wait(1);
    EXPECT_EQ(heightOf(time), inField);
    wait(61);
    EXPECT_EQ(heightOf(time), below);
    EXPECT_EQ(heightOf(count), inField);
    EXPECT_EQ(count.text, "5");
}

TEST_F(WalletTest, LivesAreBoughtWithTheCoinsThatShineAboveThePopup) {
    own(2, 500, 400);
    popups->showPopup<MoreLivesPopup>();
    wait(.5f);
    EXPECT_EQ(popup->timerCounterDescr->text, "Time to new live:");
    EXPECT_EQ(popup->priceLabel->text, std::to_string(PRICE));
    EXPECT_TRUE(isCopyShown());
    EXPECT_FALSE(wallet->livesButton->isActive());
    EXPECT_FALSE(wallet->coinsButton->buttonComponent->usable);

    tap(app, popup->buyLivesButton->object().position());
    EXPECT_EQ(service<ILivesManager>().getLives(), 5);
    EXPECT_EQ(GameSession::Instance()->GetCoins(), 0);
    EXPECT_FALSE(isCopyShown());
    EXPECT_TRUE(wallet->livesButton->isActive() && wallet->coinsButton->buttonComponent->usable);
    wait(.1f);
    EXPECT_EQ(popup->livesCountText->text, "5");
    EXPECT_TRUE(popup->buyLivesButton->isActive()) << "it leaves as it was";
    wait(.4f);
    EXPECT_FALSE(popup->isActive());
}

TEST_F(WalletTest, TheCoinsAreNeverSeenOnTheirWayElsewhere) {
    own(2, 500, 0);
    const Sprite& coin = *wallet->coinsButton->imageTransform->get<Sprite>();
    for (const bool isAbovePopup : {true, false}) {
        coin.isFresh = false; // drawn
        const float before = coin.object().position().x;
        wallet->showHideFakeTopPanel(isAbovePopup, false);
        EXPECT_GT(std::abs(coin.object().position().x - before), 3);
        EXPECT_TRUE(coin.isFresh);
    }
}

TEST_F(WalletTest, TooFewCoinsLeadToTheShopAndThePopupComesBack) {
    own(2, PRICE - 1, 0);
    popups->showPopup<MoreLivesPopup>();
    wait(.5f);
    popup->buyClicked();
    wait(.5f);
    EXPECT_FALSE(popup->isActive());
    ASSERT_TRUE(screen->find<ShopPopup>()->isOpen());

    screen->find<ShopPopup>()->onCloseClicked();
    wait(.5f);
    EXPECT_TRUE(popup->isOpen() && isCopyShown());
    EXPECT_EQ(GameSession::Instance()->GetCoins(), PRICE - 1);

    popup->buyClicked();
    screen->find<ShopPopup>()->onCloseClicked();
    wait(.5f);
    EXPECT_TRUE(popup->isOpen() && isCopyShown()) << "also if it had not left yet";
    popups->hidePopup<MoreLivesPopup>();
    EXPECT_FALSE(isCopyShown());
}

TEST_F(WalletTest, ThePopupFollowsTheLives) {
    popups->showPopup<MoreLivesPopup>();
    wait(.5f);
    EXPECT_EQ(popup->descriptionText->text, "You already have a full set of lives");
    EXPECT_FALSE(popup->buyLivesButton->isActive() || isCopyShown());

    service<ILivesManager>().setUnlimitedLives(1);
    wait(1.1f);
    EXPECT_EQ(popup->timerCounterDescr->text, "Unlimited lives for:");
    wait(61);
    EXPECT_EQ(popup->descriptionText->text, "You already have a full set of lives");
}

TEST_F(WalletTest, OnLowScreensThePopupStaysBelowTheWallet) {
    app.device.screen = app.device.safeSize = {2436, 1125};
    own(2, 0, 0);
    popups->showPopup<MoreLivesPopup>();
    wait(.5f);
    const Bounds ribbon = scene::find("Ribbon")->get<Sprite>()->bounds(),
                 coin = wallet->coinsButton->imageTransform->get<Sprite>()->bounds();
    EXPECT_LT(ribbon.centre.y + ribbon.size.y / 2, coin.centre.y - coin.size.y / 2);
}
