/*
 * Plays the way out of a won level as three routines, while state says what a coin event means.
 * onLevelComplete starts the words and the counter above the board, onWinFlowEnded the popup with
 * the final sum, and the tap on that popup handOver, which sends star and coins to the wallet.
 * Landing coins add up while COMING, are ignored once COUNTED, and go from popup to wallet while
 * LEAVING. onFlyTargetViewAdded has to come before onLevelComplete, whose routine reads flyView.
 * The state only goes forward, so one object serves one win.
 */
#include "ui/level/win_flow.h"

#include "board/model/level_model.h"
#include "board/view/coin_flights.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "engine/tween.h"
#include "ui/level/game_ui_manager.h"
#include "ui/wallet/top_wallet_panel.h"

namespace {

// Seconds
constexpr float TIME_TO_WORDS = .44f;                        // from the first note on: they spring up with the first full chord
constexpr float TIME_TO_COINS = 1.3f, TIME_FOR_WORDS = 1.8f; // "Level complete!"; the feast begins below it
constexpr float TIME_TO_WIN_POPUP = 1.5f, TIME_OF_BUTTON = .25f;

}

// Its parts

void CoinReciever::describe(Description<CoinReciever>& d) {
    d.needs<Animator>().fields<&CoinReciever::label, &CoinReciever::icon, &CoinReciever::rays>();
}
void CoinReciever::showCoins(int coins) { label->text = std::to_string(coins); }
void CoinReciever::hit() { get<Animator>()->setTrigger("Hit"); }

void StarRecieverOnWinPopup::describe(Description<StarRecieverOnWinPopup>& d) { d.needs<Animator>(); }
void StarRecieverOnWinPopup::hideStarReciever() { get<Animator>()->setTrigger("Hide"); }

void WinPopup::describe(Description<WinPopup>& d) {
    d.is<BasePopup>()
        .fields<&WinPopup::levelLabel, &WinPopup::coinReciever, &WinPopup::star, &WinPopup::continueButton>()
        .operations<&WinPopup::onBackgroundClicked>();
}
void WinPopup::enabled() {
    BasePopup::enabled();
    isReady = false;
}
void WinPopup::setContentData() { levelLabel->text = concat("Level ", model->levelId, " is won"); }
void WinPopup::playAppearanceSoundEffect() { SoundManager::play(UISoundKeys::LEVEL_WIN_POPUP); }
void WinPopup::onBackgroundClicked() {
    // Taps count only after appearanceComplete has set isReady, and taking the flag back here lets
    // just one through, so handOver can't start twice.
    if (!std::exchange(isReady, false)) return;
    scaleTo(*continueButton, 0, TIME_OF_BUTTON).ease(Easing::IN_BACK); // the popup stays for its coins
    successCallback();
}

// From the last goal to the lobby

void GameUI_WinFlow::describe(Description<GameUI_WinFlow>& d) {
    d.fields<&GameUI_WinFlow::completePanel, &GameUI_WinFlow::coinsReciever, &GameUI_WinFlow::winPopup>();
}

void GameUI_WinFlow::created() {
    winPopup->successCallback.add(this, [this] { start(handOver()); });
}

TopWalletPanel& GameUI_WinFlow::topPanel() const { return *get<GameUI_OtherElements>()->topPanel; }

void GameUI_WinFlow::onFlyTargetViewAdded(FlyTargetsView& flights) {
    flyView = &flights;
    // The place is looked up when it is asked for, because onLevelComplete still moves the counter
    // to the centre of the board.
    flights.coins().getCoinsFinishPosition.add(this, [this] { return coinsReciever->getPosition(); });
    flights.coins().CoinFlyStart.add(this, &GameUI_WinFlow::onCoinFlyStart);
    flights.coins().CoinFlyEnded.add(this, &GameUI_WinFlow::onCoinFlyEnded);
    flights.getTopPanelStarPosition.add(this, [this] { return topPanel().getTopPanelStarPosition(); });
    flights.StarFlyEnded.add(this, [this] {
        isStarThere = true;
        SoundManager::play(ScreenSoundKeys::STAR_HITS_TARGET);
        topPanel().onStarFlyEnded();
    });
}

void GameUI_WinFlow::onLevelComplete(int playerCoins, int levelReward, float gameFieldCenter) {
    currentPlayerCoins = playerCoins;
    fullWinCoins = levelReward;
    for (Object* shown : {completePanel.get(), &coinsReciever->object()}) {
        const Vec3 place = shown->position();
        shown->setPosition({gameFieldCenter, place.y, place.z});
    }
    start(showCoinReciever());
}

// The level is won already. Its player first sees the last thing arrive and its goal ticked off.
Routine GameUI_WinFlow::showCoinReciever() {
    co_await until([this] { return flyView->timeToLand() <= TIME_TO_WORDS; });
    SoundManager::play(UISoundKeys::LEVEL_END_WIN);
    completePanel->setActive(true);
    co_await seconds(TIME_TO_COINS);
    coinsReciever->showCoins(fullWinCoins);
    coinsReciever->object().setActive(true);
    get<GameUI_Targets>()->hide();
    // Raised only when the counter is switched on and holds the reward, since each coin that lands
    // adds to that number.
    coinRecieverReadyToGetCoins();
    // The words stay 1.8 - 1.3 = .5 seconds longer, together with the counter.
    co_await seconds(TIME_FOR_WORDS - TIME_TO_COINS);
    completePanel->get<Animator>()->setTrigger("Hide");
}

Routine GameUI_WinFlow::showWinPopup() {
    co_await seconds(TIME_TO_WIN_POPUP);
    // From here on coins that land late are left out, or they would be added again to a sum that
    // has them already. With 500 coins before the win and 620 in the session the popup shows 120,
    // even if only 110 were seen to land.
    state = Coins::COUNTED;
    fullWinCoins = GameSession::Instance()->GetCoins() - currentPlayerCoins; // in a great feast not every coin could be seen
    coinsReciever->rays->setTrigger("Hide");
    coinsReciever->get<Animator>()->setTrigger("Hide");
    winPopup->coinReciever->showCoins(fullWinCoins);
    get<GameUI_Popups>()->showPopup<WinPopup>();
}

Routine GameUI_WinFlow::handOver() {
    flyView->startStarFly(*winPopup->star);
    SoundManager::play(ScreenSoundKeys::ROOM_STAR_FLIES);
    topPanel().showForWin(currentPlayerCoins);

    // The state and coinsToLeave are set before the coins are sent, so that the very first start
    // is counted.
    state = Coins::LEAVING;
    coinsToLeave = CoinFlights::coinsForTopPanel(fullWinCoins);
    coinsToTopPanelCount = flyView->coins().flyCoinToTopPanel(winPopup->coinReciever->getPosition(),
                                                              topPanel().getTopPanelCoinPosition(), fullWinCoins);
    if (areCoinsLanded()) topPanel().onLevelComplete(GameSession::Instance()->GetCoins()); // too few to fly
    // The length is fixed when the wait begins, so coins that land meanwhile don't shorten it.
    // With no coin flying it is zero, and only the star is waited for.
    co_await seconds(CoinFlights::TIME_BETWEEN_COINS * static_cast<float>(coinsToTopPanelCount));
    co_await until([this] { return isStarThere; });
    winPopupHidingComplete();
}

void GameUI_WinFlow::onCoinFlyStart(int coins) {
    if (state != Coins::LEAVING) return;
    // 50 coins that leave in three flights of 16 show 34, then 18, then 0 instead of 2.
    fullWinCoins = --coinsToLeave > 0 ? fullWinCoins - coins : 0; // the last one takes along what is left over
    winPopup->coinReciever->showCoins(fullWinCoins);
    winPopup->coinReciever->hit();
}

void GameUI_WinFlow::onCoinFlyEnded(int coins) {
    if (state == Coins::COUNTED) return;
    if (state == Coins::COMING) {
        fullWinCoins += coins;
        coinsReciever->showCoins(fullWinCoins);
        return coinsReciever->hit();
    }
    currentPlayerCoins += coins;
    // This has to go down before areCoinsLanded is asked, so that the last coin shows the
    // session's total and not the sum of the flights, which may differ.
    --coinsToTopPanelCount;
    topPanel().coinFlyEnded(areCoinsLanded() ? GameSession::Instance()->GetCoins() : currentPlayerCoins);
}
