#include "ui/level/lost_level_popups.h"

#include "board/engine/level_exit_tracking_data.h"
#include "board/engine/player_end_game_boosters.h"
#include "board/i_level_controller.h"
#include "board/model/level_model.h"
#include "board/refill/decision_maker.h"
#include "core/app_services.h"
#include "core/application_constants.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/ordered_map.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/level/game_manager.h"
#include "ui/popups/start_level_target.h"

#include <algorithm>

namespace {

constexpr std::array REWARD_PICTURES{"22", "21", "23", "24", "25"};             // by BonusTypes, from ROCKET_V
constexpr float ROOM_FOR_REWARDS = 930, WIDE_REWARD = 270, NARROW_REWARD = 180; // canvas units
constexpr float ROOM_FOR_HEART = 830, ROOM_FOR_QUESTION = 600;                  // heights of the panel

void askForNotificationsOnce() { // whoever has lost lives wants to know when they are back
    const std::string wasAsked(ApplicationConstants::SHOWN_LOCAL_NOTIFICATION_REGISTER_PREFS_KEY);
    if (engine().preferences.number(wasAsked).value_or(0) != 0) return;
    service<IPushNotificationsManager>().register_();
    engine().preferences.set(wasAsked, 1);
}

}

// More moves

void OutOfMovesReward::describe(Description<OutOfMovesReward>& d) {
    d.fields<&OutOfMovesReward::rewardImage, &OutOfMovesReward::countText>();
}
void OutOfMovesReward::setMovesReward(int moves) {
    countText->text = concat("+ ", moves);
    rewardImage->picture = resources::picture("View/Textures/GameField/Boosters/moves");
}
void OutOfMovesReward::setBoosterReward(BonusTypes type, int count) {
    countText->text = count > 1 ? std::to_string(count) : "";
    const std::string_view picture = REWARD_PICTURES.at(static_cast<std::size_t>(type) - 1);
    rewardImage->picture = resources::picture(concat("View/Textures/GameField/Entities/entity_", picture));
}

void PreFailPopup::describe(Description<PreFailPopup>& d) {
    using P = PreFailPopup;
    d.is<BasePopup>().fields<&P::targetsContainer, &P::boosterContainer, &P::caption, &P::description, &P::priceText>();
}

void PreFailPopup::playAppearanceSoundEffect() { SoundManager::play(UISoundKeys::LEVEL_END_LOSE); }

void PreFailPopup::enabled() {
    BasePopup::enabled();
    const GameSession& session = *GameSession::Instance();
    priceText->text = std::to_string(session.getEndGameBoosterPrice(model->failCounter));
    description->text = concat("Add ", session.getEndGameBoosterMoves(model->failCounter), " moves to continue");
    initializeLevelConditionals();
    initReward();
}

void PreFailPopup::setContentData() { showFakeWalletBar(*this); }

void PreFailPopup::initializeLevelConditionals() {
    removeRows(*targetsContainer);
    int asked = 0, missing = 0;
    for (const auto& [index, target] : model->targets.levelTargets) {
        const int left = target.limitCount - target.currentCount;
        asked += target.limitCount;
        missing += left;
        addTargetRow(*targetsContainer, "Prefabs/UI/Level/MissingGoal", target, left, target.isCompleted());
    }
    caption->text = missing * 5 <= asked  ? "So close! Only this is missing:"
                    : missing * 2 < asked ? "More than half is done! Still missing:"
                                          : "A tricky one! Still missing:";
}

void PreFailPopup::initReward() {
    removeRows(*boosterContainer);
    const auto add = [this] {
        return instantiate("Prefabs/UI/Level/OutOfMovesReward", boosterContainer.get())->get<OutOfMovesReward>();
    };
    add()->setMovesReward(GameSession::Instance()->getEndGameBoosterMoves(model->failCounter));

    OrderedMap<BonusTypes, int> sortedBonuses;
    for (const BonusTypes type : PlayerEndGameBoosters::getEndGameBonuses(model->failCounter))
        if (type != BonusTypes::NONE) ++sortedBonuses[type];
    for (const auto& [type, count] : sortedBonuses) add()->setBoosterReward(type, count);

    auto* row = boosterContainer->get<Grid>();
    row->cellSize.x = sortedBonuses.size() > 2 ? NARROW_REWARD : WIDE_REWARD;
    const float share = std::min(1.f, ROOM_FOR_REWARDS / row->needed().x);
    boosterContainer->setLocalScale({share, share, 1});
}

void PreFailPopup::onSuccessClicked() {
    if (!isOpen()) return;
    if (!GameSession::Instance()->tryToBuyEndGameBooster(model->failCounter)) {
        hide();
        return showShopPopup(*this);
    }
    BasePopup::onSuccessClicked();
}

// Another try

void FailLevelPopup::describe(Description<FailLevelPopup>& d) {
    using P = FailLevelPopup;
    d.is<BasePopupWithBoosters>().fields<&P::targetsContainer, &P::livesLabelContainer, &P::nothingLost, &P::headerLabel>();
}

void FailLevelPopup::playAppearanceSoundEffect() { SoundManager::play(UISoundKeys::LEVEL_LOSE_POPUP); }

void FailLevelPopup::enabled() {
    BasePopupWithBoosters::enabled();
    headerLabel->text = concat("Level ", model->levelId);
    removeRows(*targetsContainer);
    for (const auto& [index, target] : model->targets.levelTargets)
        addTargetRow(*targetsContainer, "Prefabs/UI/Level/FailedGoal", target, target.countOnStart, false);
    const bool hasEndedByItself = service<ILevelController>().currentStatus == SessionStatus::FAIL; // that costs no life
    const bool isLifeLost = !hasEndedByItself && !service<ILivesManager>().hasUnlimitedLives();
    livesLabelContainer->setActive(isLifeLost);
    nothingLost->setActive(!isLifeLost);
    askForNotificationsOnce();
}

void FailLevelPopup::setContentData() {
    BasePopupWithBoosters::setContentData();
    showFakeWalletBar(*this);
}

void FailLevelPopup::onCloseClicked() {
    if (!isOpen()) return;
    remain();
    playHiddingSoundEffect();
    closeDispatch();
}

// Leaving

void ExitLevelPopup::describe(Description<ExitLevelPopup>& d) {
    d.is<BasePopup>().fields<&ExitLevelPopup::panel, &ExitLevelPopup::lives>().operations<&ExitLevelPopup::exitLevelCallback>();
}

void ExitLevelPopup::enabled() {
    const bool costsLives = !service<ILivesManager>().hasUnlimitedLives();
    lives->setActive(costsLives);
    panel->sizeDelta.y = costsLives ? ROOM_FOR_HEART : ROOM_FOR_QUESTION;
    BasePopup::enabled();
    exitPopupStatus(true);
}

void ExitLevelPopup::exitLevelCallback() {
    if (!isOpen()) return;
    remain();
    playHiddingSoundEffect();
    if (!model->targets.isAllTargetsCompleted()) quitLevel();
    gotoTransitionScene();
}

void ExitLevelPopup::quitLevel() {
    auto& level = service<ILevelController>();
    level.levelLost();
    const LevelExitTrackingData data = level.exitData();
    level.howFillTheFieldDecisionMaker().rtba_Manager.removeOneMorePlayerTry();
    GameSession::Instance()->InvokeTrackingEvent(Tracking::LEVEL_EXIT, data);
    GameSession::Instance()->uploadUserData();
}
