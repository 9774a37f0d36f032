/*
 * Shows the player's lives, the time that is left and a button to buy more, in one of three looks
 * chosen by the state of the lives. Events, a loop of one second and pauses all lead to
 * showView(), which copies the present look into the widgets. setContentData() subscribes to the
 * lives and their shop, and disabled() undoes that, with isFollowing keeping the two paired.
 * buyClicked() only asks for a purchase; the outcome comes back through the shop's events.
 */
#include "ui/wallet/more_lives_popup.h"

#include "core/profile_services.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "core/time_utils.h"
#include "engine/resources.h"
#include "engine/templates.h"
#include "ui/wallet/top_wallet_panel.h"

namespace {

// A look is plain data, so a state's texts and places are changed here while showView() stays as
// it is.
struct View {
    std::string_view heart, description, timerCaption; // without a caption there is no countdown
    bool hasCount, hasButton;
    float heartPlace, descriptionPlace; // above the middle
};
constexpr View MISSING{LivesTopWalletButton::SIMPLE_LIVES_TEXTURE_PATH, "", "Time to new live:", true, true, 163, 0};
constexpr View FULL{
    LivesTopWalletButton::SIMPLE_LIVES_TEXTURE_PATH, "You already have a full set of lives", "", true, false, 90, -200};
constexpr View UNLIMITED{LivesTopWalletButton::UNLIMITED_LIVES_TEXTURE_PATH,
                         "You have unlimited lives",
                         "Unlimited lives for:",
                         false,
                         false,
                         140,
                         -280};

const View& viewNow() {
    const auto& lives = service<ILivesManager>();
    if (!lives.hasMaxLives()) return MISSING;
    // Unlimited lives are asked about only after hasMaxLives(), so that has to be true during them
    // as well, or the look would be MISSING.
    return lives.hasUnlimitedLives() ? UNLIMITED : FULL;
}

int secondsToShow() {
    const auto& lives = service<ILivesManager>();
    if (lives.hasUnlimitedLives()) return lives.getUnlimitedLivesSeconds();
    // With a full set there is nothing to wait for. The 0 goes with the FULL look, which turns the
    // timer panel off.
    return lives.hasMaxLives() ? 0 : lives.getSecondsToNewLife();
}

}

void MoreLivesPopup::describe(Description<MoreLivesPopup>& d) {
    using P = MoreLivesPopup;
    d.is<BasePopup>()
        .fields<&P::priceLabel, &P::livesCountText, &P::descriptionText, &P::timerPanel, &P::timerCounterDescr,
                &P::timerCounterText, &P::heartImage, &P::buyLivesButton>()
        .operations<&P::buyClicked>();
}

void MoreLivesPopup::setContentData() {
    isFollowing = true;
    service<ILivesManager>().onLivesChanged.add(this, &MoreLivesPopup::onLivesChanges);
    service<ILivesShopManager>().onItemBought.add(this, &MoreLivesPopup::onSucessLivesBuy);
    service<ILivesShopManager>().onNotEnoughMoney.add(this, &MoreLivesPopup::onNotEnoughMoneyToBuyLives);
    priceLabel->text = std::to_string(GameSession::Instance()->getLivesPrice());
    // Called by hand once, since the event tells only of later changes and the loop's first round
    // comes a second from now.
    onLivesChanges(service<ILivesManager>().getLives());
    if (!service<ILivesManager>().hasMaxLives()) showFakeWalletBar(*this);
    start(countDown());
}

void MoreLivesPopup::disabled() {
    // The flag is cleared as it is read, so a second call, or one before setContentData(), removes
    // nothing. Once the session no longer runs, its services aren't asked for.
    if (!std::exchange(isFollowing, false) || !GameSession::isRunning()) return;
    service<ILivesManager>().onLivesChanged.remove(this, &MoreLivesPopup::onLivesChanges);
    service<ILivesShopManager>().onItemBought.remove(this, &MoreLivesPopup::onSucessLivesBuy);
    service<ILivesShopManager>().onNotEnoughMoney.remove(this, &MoreLivesPopup::onNotEnoughMoneyToBuyLives);
}

// What is shown

void MoreLivesPopup::onLivesChanges(int lives) {
    livesCountText->text = std::to_string(lives);
    showView();
}

void MoreLivesPopup::showView() {
    if (!isOpen()) return; // it leaves as it was when lives were bought
    const View& view = viewNow();
    heartImage->picture = resources::picture(view.heart);
    heartImage->get<Rect>()->position.y = view.heartPlace;
    descriptionText->text = view.description;
    descriptionText->get<Rect>()->position.y = view.descriptionPlace;
    timerCounterDescr->text = view.timerCaption;
    timerCounterText->text = TimeUtils::formatMMSS(secondsToShow());
    timerPanel->setActive(!view.timerCaption.empty());
    livesCountText->object().setActive(view.hasCount);
    buyLivesButton->object().setActive(view.hasButton);
}

Routine MoreLivesPopup::countDown() {
    // It waits before it shows. While the popup isn't open, showView() returns at once and a round
    // changes nothing.
    for (;;) {
        co_await seconds(1);
        showView();
    }
}

void MoreLivesPopup::paused(bool) {
    // Pausing and resuming both come here. The count is read anew, and the flag keeps this from
    // running after disabled().
    if (isFollowing) onLivesChanges(service<ILivesManager>().getLives());
}

// Buying

void MoreLivesPopup::buyClicked() {
    // A click does nothing while the popup isn't open or before authentication is complete.
    if (isOpen() && GameSession::Instance()->isAuthProcessComplete()) service<ILivesShopManager>().initiatePurchase();
}

void MoreLivesPopup::onSucessLivesBuy(int) {
    SoundManager::play(ScreenSoundKeys::LIFE_GAINED);
    onSuccessClicked();
}

void MoreLivesPopup::onNotEnoughMoneyToBuyLives() {
    // This popup hides before the shop shows. returnsAfterShop() answers true for it.
    hide();
    showShopPopup(*this);
}
