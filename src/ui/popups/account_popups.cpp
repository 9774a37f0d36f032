/*
 * Lets a player choose between two saved games, and shows the popup for an update. Each panel
 * draws one game and reports a tap with its own isRemote; the popup remembers the last choice,
 * clears the other panel and enables the confirm button. Confirming closes the popup and hands the
 * choice to the callback given at setup. The setup must come before the choice, because it resets
 * whatever was selected.
 */
#include "ui/popups/account_popups.h"

#include "core/application_constants.h"
#include "core/booster_rules.h"
#include "core/player_data.h"
#include "core/server_services.h"
#include "core/session.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/tween.h"
#include "ui/popups/reward_context.h"
#include "ui/popups/small_popups.h"

using AccountConflict::ConflictPanel;

// One game

void ConflictPanel::describe(Description<ConflictPanel>& d) {
    d.fields<&ConflictPanel::isRemote, &ConflictPanel::levelLabel, &ConflictPanel::coinsLabel, &ConflictPanel::nameLabel,
             &ConflictPanel::belongings, &ConflictPanel::checkmarkImage, &ConflictPanel::picture,
             &ConflictPanel::selectedPicture>();
    d.operations<&ConflictPanel::selectProgress>();
}

void ConflictPanel::created() { showSelected(false); }

void ConflictPanel::setLevelAndCoins(int level, int coins) {
    levelLabel->text = "Level " + std::to_string(level);
    coinsLabel->text = std::to_string(coins);
}

void ConflictPanel::showRest(const PlayerData& game, const PlayerData& other) {
    // A name helps to tell the games apart only where the two differ, so equal names leave the
    // label empty.
    nameLabel->text = game.name == other.name ? "" : shownName(game.name);

    ObservableList things;
    const auto add = [&](std::string_view picture, int count) {
        const auto thing = std::make_shared<RewardItemContext>();
        thing->icon = resources::picture(picture);
        thing->count = count;
        things.Add(thing);
    };
    // Furniture and stars are listed even when both games have the same number.
    add("View/Textures/UI/tool_rooms", game.roomsData.countFurniture());
    add("View/Textures/UI/star", game.playerStarsManager.stars());
    const auto addBoosters = [&]<class Type>(const PlayerBaseBoosters<Type>& boosters, const PlayerBaseBoosters<Type>& others) {
        for (const Type type : VALUES<Type>) {
            const int count = boosters.getOverallCountByType(type);
            // A booster is listed only where the counts differ, and then on both cards: with 3
            // here and none there, one shows 3 and the other 0.
            if (count != others.getOverallCountByType(type)) add(rulesOf(type).picture, count);
        }
    };
    addBoosters(game.preGameBoosters, other.preGameBoosters);
    addBoosters(game.inGameBoosters, other.inGameBoosters);
    belongings->Bind(things, belongings->key);
    constexpr int FEW = 4;
    // Up to four things are drawn a quarter larger; from the fifth on they need the normal size.
    belongings->object().setLocalScale(Vec3{1, 1, 1} * (things.Count() > FEW ? 1 : 1.25f));
}

void ConflictPanel::selectProgress() {
    showSelected(true);
    // The popup answers this by dropping the other panel. dropProgress() raises no event, so the
    // two panels don't set each other off.
    toggleClicked(isRemote);
}
void ConflictPanel::dropProgress() { showSelected(false); }

void ConflictPanel::showSelected(bool isSelected) {
    constexpr float TIME_TO_JUMP_IN = 0.3f;
    Object& checkmark = checkmarkImage->object();
    // The jump starts only from a hidden checkmark, so a second tap on the same card doesn't
    // replay it. The test has to precede setActive() below.
    if (isSelected && !checkmark.isActive()) {
        checkmark.setLocalScale({0.3f, 0.3f, 1});
        scaleTo(checkmark, 1, TIME_TO_JUMP_IN).ease(Easing::OUT_BACK);
    }
    checkmark.setActive(isSelected);
    get<Sprite>()->picture = isSelected ? selectedPicture : picture;
}

// The choice

void AccountConflictPopup::describe(Description<AccountConflictPopup>& d) {
    d.is<BasePopup>()
        .fields<&AccountConflictPopup::localPanel, &AccountConflictPopup::remotePanel, &AccountConflictPopup::confirmButton>();
    d.operations<&AccountConflictPopup::onConfirmClicked>();
}

// The listeners are added here and removed in disabled(), so that each opening leaves just one per
// panel. The button takes up the state of the choice, which may have been reset while the popup
// was hidden.
void AccountConflictPopup::enabled() {
    BasePopup::enabled();
    localPanel->toggleClicked.add(this, &AccountConflictPopup::onProgressSelected);
    remotePanel->toggleClicked.add(this, &AccountConflictPopup::onProgressSelected);
    confirmButton->usable = isProgressSelected;
}
void AccountConflictPopup::disabled() {
    localPanel->toggleClicked.remove(this, &AccountConflictPopup::onProgressSelected);
    remotePanel->toggleClicked.remove(this, &AccountConflictPopup::onProgressSelected);
}

void AccountConflictPopup::setupAccounConflictPopup(const PlayerData& localData, const PlayerData& remoteData,
                                                    std::function<void(bool isRemoteSelected)> callback) {
    progressSelected = std::move(callback);
    isProgressSelected = confirmButton->usable = false; // it may be asked again: a second tap must not answer that
    localPanel->dropProgress(), remotePanel->dropProgress();
    localPanel->setLevelAndCoins(localData.currentLevel, localData.coins.getCurrency());
    remotePanel->setLevelAndCoins(remoteData.currentLevel, remoteData.coins.getCurrency());
    // Each call puts the panel's own game first and the other second; swapped, a card would show
    // the wrong belongings.
    localPanel->showRest(localData, remoteData);
    remotePanel->showRest(remoteData, localData);
}

void AccountConflictPopup::onProgressSelected(bool isRemote) {
    isRemoteProgressSelected = isRemote;
    isProgressSelected = confirmButton->usable = true;
    (isRemote ? localPanel : remotePanel)->dropProgress();
}

void AccountConflictPopup::onConfirmClicked() {
    // Without a choice there is nothing to report, and once the popup is closing a second tap must
    // not report it again.
    if (!isProgressSelected || !isOpen()) return;
    onCloseClicked();
    // The member is emptied before the callback runs. A callback that calls
    // setupAccounConflictPopup() again can thus store a new one without losing it afterwards.
    std::exchange(progressSelected, {})(isRemoteProgressSelected);
}

// The update

void MandatoryUpdatePopup::describe(Description<MandatoryUpdatePopup>& d) {
    using P = MandatoryUpdatePopup;
    d.is<BasePopup>().fields<&P::picture, &P::news, &P::notes, &P::view>().operations<&P::onUpdateClicked>();
}

void MandatoryUpdatePopup::update(float) { growToWords(*notes, *view); }

void MandatoryUpdatePopup::setContentData() {
    notes->text = service<IApplicationUpdateChecker>().getText();
    // Just one of the two is visible: the news when the checker has a text, the picture when that
    // is empty.
    news->setActive(!notes->text.empty());
    picture->setActive(notes->text.empty());
}

// Nothing here closes the popup, so it is still there when the player returns from the store
// without the update.
void MandatoryUpdatePopup::onUpdateClicked() {
    if (!ApplicationConstants::MARKET_URL.empty()) engine().urls.open(std::string(ApplicationConstants::MARKET_URL));
}
