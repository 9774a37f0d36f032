#include "ui/popups/base_popup.h"

#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/services.h"
#include "engine/stage.h"
#include "engine/templates.h"
#include "engine/widgets.h"

#include <algorithm>

namespace {
constexpr float WALLET = 134; // height above the popup
constexpr float MARGIN = 16;
constexpr float IMPATIENCE = .25f; // seconds in which more taps may follow the one that closed it

Box withWhatStandsOut(const Rect& panel) { // its ribbon and its close, but not the shade
    const auto boxOf = [](const Rect& rect) {
        const Vec3 place = rect.place();
        const Vec2 from = Vec2{place.x, place.y} + rect.area().from;
        return Box{from, from + rect.size()};
    };
    Box all = boxOf(panel);
    const Vec2 middle{panel.place().x, panel.place().y};
    for (const Object* child : panel.object().children()) {
        const Rect* rect = child->isActiveItself() ? Rect::of(child) : nullptr;
        if (!rect || rect->size().x > 2 * Canvas::size().x) continue;
        all.add(middle + boxOf(*rect).from), all.add(middle + boxOf(*rect).to);
    }
    return all;
}

void takeLateTaps(Object& popups) { // they were meant for what has just gone, not for what lay beneath
    Object& guard = Object::create("Guard", &popups);
    guard.add<Rect>().sizeDelta = {8000, 8000};
    auto& sprite = guard.add<Sprite>();
    sprite.colour = {0, 0, 0, 0};
    sprite.order = 100; // as high as the popup's own
    sprite.catchesTouches = true;
    guard.destroy(IMPATIENCE);
}
}

void BasePopup::describe(Description<BasePopup>& d) {
    d.needs<Animator>();
    d.operations<&BasePopup::onSuccessClicked, &BasePopup::onCloseClicked, &BasePopup::appearanceComplete,
                 &BasePopup::hiddingComplete>();
}

void BasePopup::created() {
    engine().device.resized.add(this, [this] { fitScreen(); });
}

void BasePopup::enabled() {
    isHiding = false;
    fitScreen();
    playAppearanceSoundEffect();
    start(setContentRoutine());
}

// What doesn't fit where it was drawn stands in the middle of what cut-outs and the wallet leave, and shrinks if that is too little.
void BasePopup::fitScreen() {
    auto* all = get<Rect>();
    const Rect* panel = object().children().empty() ? nullptr : Rect::of(object().children().front());
    if (!all || !panel || panel->object().name() != "Panel") return;
    Area room{Canvas::safe().from + Vec2{MARGIN, MARGIN}, Canvas::safe().size - Vec2{MARGIN, MARGIN} * 2};
    if (wallet() != Wallet::NONE) room.size.y -= WALLET;
    all->fill(1);
    const Box needed = withWhatStandsOut(*panel);
    const Vec2 size = needed.to - needed.from;
    const float scale = std::min({1.f, room.size.x / size.x, room.size.y / size.y});
    all->fill(scale);

    const float lowest = room.from.y - needed.from.y * scale, highest = room.from.y + room.size.y - needed.to.y * scale;
    all->position.y = lowest <= 0 && highest >= 0 ? 0 : (lowest + highest) / 2;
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

void BasePopup::remain() { isHiding = true; }

void BasePopup::reopen() {
    if (!isHiding || !isActive()) return;
    isHiding = false;
    auto* animator = get<Animator>();
    animator->resetTrigger("Hide");
    animator->setTrigger("Show");
    start(setContentRoutine()); // it may have been asked for something else, and its wallet has gone
}

void BasePopup::hiddingComplete() {
    if (isHiding) vanish();
}

void BasePopup::vanish() {
    object().setActive(false);
    if (Object* popups = object().parent()) takeLateTaps(*popups);
}
