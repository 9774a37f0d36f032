#include "ui/popups/base_popup.h"

#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/templates.h"
#include "engine/widgets.h"

#include <algorithm>

namespace {
constexpr float WALLET = 150, RIBBON = 84; // heights, above the popup and above its panel
}

void BasePopup::describe(Description<BasePopup>& d) {
    d.needs<Animator>();
    d.operations<&BasePopup::onSuccessClicked, &BasePopup::onCloseClicked, &BasePopup::appearanceComplete,
                 &BasePopup::hiddingComplete>();
}

void BasePopup::enabled() {
    isHiding = false;
    makeRoomForWallet();
    playAppearanceSoundEffect();
    start(setContentRoutine());
}

void BasePopup::makeRoomForWallet() { // phones have low screens
    const Rect* panel =
        wallet() != Wallet::NONE && !object().children().empty() ? Rect::of(object().children().front()) : nullptr;
    if (!panel) return;
    const float room = Canvas::size().y / 2 - WALLET, top = panel->position.y + panel->size().y / 2 + RIBBON;
    const float share = std::min(1.f, room / top);
    object().setLocalScale({share, share, 1});
}

Routine BasePopup::setContentRoutine() {
    co_await until([] {
        const GameSession* session = GameSession::Instance();
        return session && session->isAuthProcessComplete();
    });
    setContentData();
}

void BasePopup::playAppearanceSoundEffect() { SoundManager::play(UISoundKeys::POP_UP_OPEN); }
void BasePopup::playHiddingSoundEffect() { SoundManager::play(UISoundKeys::POP_UP_CLOSE); }

// A second tap while it leaves must not buy, leave or retry once more.
void BasePopup::onSuccessClicked() {
    if (!isOpen()) return;
    hide();
    successCallback();
}

void BasePopup::onCloseClicked() {
    if (!isOpen()) return;
    hide();
    playHiddingSoundEffect();
    closeDispatch();
}

void BasePopup::hide() {
    isHiding = true;
    if (wallet() != Wallet::NONE) hideFakeWalletBar(*this);
    auto* animator = get<Animator>();
    animator->resetTrigger("Show");
    animator->setTrigger("Hide");
}

void BasePopup::reopen() {
    if (!isHiding || !isActive()) return;
    isHiding = false;
    auto* animator = get<Animator>();
    animator->resetTrigger("Hide");
    animator->setTrigger("Show");
    start(setContentRoutine()); // it may have been asked for something else, and its wallet has gone
}

void BasePopup::hiddingComplete() {
    if (isHiding) object().setActive(false);
}
