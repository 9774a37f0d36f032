#include "app/absent.h"
#include "app/start_up.h"
#include "board/boosters/player_end_game_boosters.h"
#include "board/engine/command.h"
#include "board/i_level_controller.h"
#include "board/level_guests.h"
#include "board/model/level_model.h"
#include "board/model/level_storage.h"
#include "board/refill/decision_maker.h"
#include "board/view/fly_targets_view.h"
#include "board/view/level_view.h"
#include "core/application_constants.h"
#include "core/config_provider.h"
#include "core/profile_services.h"
#include "core/server_services.h"
#include "core/sound_manager.h"
#include "engine/animator.h"
#include "engine/drawing.h"
#include "engine/names.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/level/game_manager.h"
#include "ui/level/game_ui_manager.h"
#include "ui/level/side_panels.h"

namespace {

// Whose profile is far beyond the last level, from a device that knows more of them, plays that one and keeps the place.
struct LastLevelForAllLater : ILevelLoader {
    std::shared_ptr<const LevelVO> load(LevelID levelId) override {
        const LevelID last = service<ILevelPersistenceMetadata>().getMaxLevel();
        return stored.load(levelId.id > last.id ? last : levelId);
    }
    CachedLevelLoader stored{service<ILevelPersistenceManager>()};
};

}

namespace absent {

// Without popups at the end of a level.
class NoLevelPopups : public Component {
public:
    NoLevelPopups() {
        scene::changed.add(this, [this](const std::string&, const std::string& scene) {
            if (scene == ApplicationConstants::GAME_SCENE_KEY) start(joinLevel());
        });
    }

private:
    Routine joinLevel() {
        co_await until([] { return GameSession::getServiceLocator()->hasService<ILevelController>(); });
        ILevelController& level = service<ILevelController>();
        level.onLevelComplete.add(this, [this, &level](int, int) {
            announce("Prefabs/UI/Level/LevelWon");
            level.onStartWinFlow();
        });
        level.winFlowEnded.add(this, [this] {
            if (announcement) announcement->destroy();
            if (auto* screen = scene::first<GameUIManager>()) screen->winPopupHidingComplete();
        });
        level.onShowPopup.add(this, [this, &level](const std::string& name) {
            if (name != PopupNames::PRE_FAIL_POPUP && name != PopupNames::FAIL_POPUP) return;
            if (name == PopupNames::PRE_FAIL_POPUP) level.levelLost(); // nobody can take the offer of more moves
            SoundManager::play(UISoundKeys::LEVEL_END_LOSE);
            announce("Prefabs/UI/Level/OutOfMoves");
            start(leave());
        });
    }
    void announce(std::string_view words) {
        if (auto* screen = scene::first<GameUIManager>()) announcement = instantiate(words, &screen->object());
    }
    Routine leave() {
        co_await seconds(1.2f);
        gotoTransitionScene();
    }

    Ref<Object> announcement;
};
void screensAfterLevels(Object& sessionObject) { sessionObject.add<NoLevelPopups>(); }

}

void absent::levelLoader() { registerIfAbsent<ILevelLoader>(std::make_unique<LastLevelForAllLater>); }

namespace absent {

namespace {

class NoWinAnimation final : public Command<CommandTypes::WIN_ANIMATION_COMMAND> {
public:
    using Command::Command;
    void execute(Done done) override {
        const bool wasQuiet = std::exchange(isQuiet, controller->levelModel->isGameFieldStable());
        if (wasQuiet && isQuiet) done(); // in between, the last pieces that fell may have matched
    }

private:
    bool isQuiet = false;
};

}

void registerBoardCommands() {
    registerCommand<NoWinAnimation>();
    registerCommand<FunctionCommand<CommandTypes::PRE_GAME_BOOSTS>>([](auto done) { done(); });
    registerCommand<FunctionCommand<CommandTypes::END_GAME_BOOSTS>>([](const auto&, auto done) { done(); });
}

}

// Extra moves come alone.
std::vector<BonusTypes> PlayerEndGameBoosters::getEndGameBonuses(int) { return {BonusTypes::NONE}; }

// Coins are counted, not seen.
void FlyTargetsView::flyCoinsFromField(Vec3, int, BonusTypes, bool) {}
