#include "ui/wallet/top_wallet_panel.h"

#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "core/time_utils.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/tween.h"

#include <utility>

namespace {

constexpr int COINS_PLACE = 650, LIVES_PLACE = 20; // from the left edge of the bar
constexpr int BELOW_POPUPS = 2, ABOVE_POPUPS = 4;  // popups have 3

bool isPlayerKnown() { return GameSession::Instance()->isAuthProcessComplete(); }
int stars() { return service<IPlayerPersistenceManager>().player()->playerStarsManager.stars(); }

}

void TopWalletButton::describe(Description<TopWalletButton>& d) {
    d.needs<Animator>()
        .needs<Canvas>()
        .fields<&TopWalletButton::buttonComponent, &TopWalletButton::textComponent, &TopWalletButton::imageTransform,
                &TopWalletButton::plus>();
}

void TopWalletButton::showAbovePopups(bool isAbove) {
    get<Canvas>()->order = isAbove ? ABOVE_POPUPS : BELOW_POPUPS;
    changeButtonState(!isAbove);
    if (plus) plus->setActive(!isAbove);
}

// Coins

void CoinsTopWalletButton::setFakeCoinsHorizonalPosition(int xPos) {
    get<Rect>()->position.x = static_cast<float>(xPos);
    object().leap();
}

void CoinsTopWalletButton::setDefaultState() {
    setFakeCoinsHorizonalPosition(COINS_PLACE);
    showAbovePopups(false);
}

void CoinsTopWalletButton::setFakeWalletState(bool withLives) {
    setFakeCoinsHorizonalPosition(withLives ? COINS_PLACE : LIVES_PLACE);
    showAbovePopups(true);
    object().setActive(true);
}

// Lives

void LivesTopWalletButton::describe(Description<LivesTopWalletButton>& d) {
    d.is<TopWalletButton>().fields<&LivesTopWalletButton::heartImage, &LivesTopWalletButton::livesTimerLabel>();
}

void LivesTopWalletButton::enabled() { start(follow()); }

Routine LivesTopWalletButton::follow() {
    if (!isPlayerKnown()) co_await until(isPlayerKnown);
    auto& lives = service<ILivesManager>();
    lives.onLivesChanged.add(this, &LivesTopWalletButton::setLivesText);
    lives.onUnlimitedModeChanged.add(this, &LivesTopWalletButton::onUnlimitedModeChanged);
    onUnlimitedModeChanged(lives.hasUnlimitedLives());
    onTimeUpdated();
}

void LivesTopWalletButton::disabled() {
    if (!GameSession::isRunning() || !GameSession::getServiceLocator()->hasService<ILivesManager>()) return;
    auto& lives = service<ILivesManager>();
    lives.onLivesChanged.remove(this, &LivesTopWalletButton::setLivesText);
    lives.onUnlimitedModeChanged.remove(this, &LivesTopWalletButton::onUnlimitedModeChanged);
}

void LivesTopWalletButton::setLivesText(int lives) {
    setText(service<ILivesManager>().hasUnlimitedLives() ? "" : std::to_string(lives));
}

void LivesTopWalletButton::onUnlimitedModeChanged(bool isOn) {
    heartImage->picture = resources::picture(isOn ? UNLIMITED_LIVES_TEXTURE_PATH : SIMPLE_LIVES_TEXTURE_PATH);
    setLivesText(service<ILivesManager>().getLives());
    if (isTimeInField != isOn) swapTimeWithCount();
}

void LivesTopWalletButton::swapTimeWithCount() {
    isTimeInField = !isTimeInField;
    Rect &time = *livesTimerLabel->get<Rect>(), &count = *textComponent->get<Rect>();
    std::swap(time.position, count.position), std::swap(time.sizeDelta, count.sizeDelta);
    std::swap(livesTimerLabel->size, textComponent->size);
}

void LivesTopWalletButton::onTimeUpdated() {
    const auto& lives = service<ILivesManager>();
    const int toNewLife = lives.getSecondsToNewLife();
    if (lives.hasUnlimitedLives())
        livesTimerLabel->text = TimeUtils::formatMMSS(lives.getUnlimitedLivesSeconds());
    else if (toNewLife != 0 && !lives.hasMaxLives())
        livesTimerLabel->text = TimeUtils::formatMMSS(toNewLife);
    else
        livesTimerLabel->text = "Full";
}

void LivesTopWalletButton::setDefaultState() {
    object().setActive(true);
    showAbovePopups(false);
}

void LivesTopWalletButton::setFakeWalletState(bool withLives) {
    object().setActive(withLives);
    if (withLives) showAbovePopups(true);
}

// The bar

void TopWalletPanel::describe(Description<TopWalletPanel>& d) {
    d.fields<&TopWalletPanel::coinsButton, &TopWalletPanel::livesButton, &TopWalletPanel::starsButton,
             &TopWalletPanel::settingsButton>();
}

Routine TopWalletPanel::countDown() {
    if (!isPlayerKnown()) co_await until(isPlayerKnown);
    for (;;) {
        livesButton->onTimeUpdated();
        co_await seconds(1);
    }
}

void TopWalletPanel::showHideFakeTopPanel(bool isShown, bool isShowLives) {
    starsButton->showAbovePopups(isShown && isShowLives); // the place between the two is its own
    if (!isShown) {
        coinsButton->setDefaultState();
        livesButton->setDefaultState();
        return;
    }
    coinsButton->setFakeWalletState(isShowLives);
    showLandedCoins();
    livesButton->setFakeWalletState(isShowLives);
}

void TopWalletPanel::showLandedCoins() { showCoins(GameSession::Instance()->GetCoins() - coinsInFlight); }

void TopWalletPanel::setUIPanelElementsStatus(bool isUsable) {
    livesButton->changeButtonState(isUsable);
    coinsButton->changeButtonState(isUsable);
    starsButton->changeButtonState(isUsable);
    settingsButton->usable = isUsable;
}

void TopWalletPanel::showForWin(int coins) {
    for (TopWalletButton* button :
         std::initializer_list<TopWalletButton*>{livesButton.get(), starsButton.get(), coinsButton.get()}) {
        button->object().setActive(true);
        button->showAbovePopups(true);
    }
    starsButton->setText(std::to_string(stars() - 1));
    showCoins(coins);
}

void TopWalletPanel::onStarFlyEnded() {
    starsButton->setAnimatorTrigger("Hit");
    starsButton->setText(std::to_string(stars()));
}

Vec3 TopWalletPanel::getTopPanelStarPosition() const {
    const Vec3 star = starsButton->getTransform().position();
    return {star.x, star.y, 0};
}

void TopWalletPanel::coinFlyEnded(int coins) {
    coinsButton->setAnimatorTrigger("Hit");
    showCoins(coins);
}

void TopWalletPanel::letCoinsFlyIn(Vec3 from, int coins) {
    constexpr int SEEN = 7;
    constexpr float FLY_TIME = .7f, BETWEEN = .09f; // seconds
    if (coins <= 0) return;
    Object& icon = *coinsButton->imageTransform;
    for (int i = 0; i < SEEN; ++i) {
        Object& coin = Object::create("Coin", &icon);
        coin.add<Rect>().sizeDelta = icon.get<Rect>()->size();
        coin.add<Sprite>().picture = icon.get<Sprite>()->picture;
        coin.setPosition(from);
        const float delay = BETWEEN * static_cast<float>(i);
        moveLocalTo(coin, {}, FLY_TIME).only(Axis::X).delay(delay).ease(Easing::IN_QUAD);
        moveLocalTo(coin, {}, FLY_TIME).only(Axis::Y).delay(delay).ease(Easing::IN_OUT_SINE).onComplete([&coin, this] {
            coin.destroy();
            coinsButton->setAnimatorTrigger("Hit");
        });
    }
    coinsInFlight += coins;
    showLandedCoins();
    const auto count = [this, flying = coins](float left) mutable {
        coinsInFlight += static_cast<int>(left) - flying;
        flying = static_cast<int>(left);
        showLandedCoins();
    };
    countTo(coinsButton->object(), static_cast<float>(coins), 0, BETWEEN * SEEN, count).delay(FLY_TIME).ease(Easing::LINEAR);
    SoundManager::play(ScreenSoundKeys::COINS_COUNTED);
}
