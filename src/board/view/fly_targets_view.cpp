/*
 * Sends pictures over the board on curved paths: collected goals to their counters, extra moves to
 * the moves panel, the star of a won level to the top panel, and trails from the moves panel to
 * new bonuses. Goals use a stock of FlyTarget icons made in initialize(), which has to come first;
 * the other flights bring or build their own objects. TargetFlyEnded is raised for a collected
 * goal whether it flew or not, so a counter can rely on that event alone.
 */
#include "board/view/fly_targets_view.h"

#include "board/model/pictures.h"
#include "board/view/bezier.h"
#include "board/view/coin_flights.h"
#include "board/view/entity_view.h"
#include "board/view/fly_target.h"
#include "core/sound_manager.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/tween.h"

#include <algorithm>

namespace {

constexpr Particles::Range TARGET_BEND{.3f, 1.2f}; // towards the middle line of the screen
constexpr Particles::Range BONUS_BEND_X{.3f, 1.5f}, BONUS_BEND_Y{-2.3f, .5f};
constexpr Vec3 STAR_BEND{5, -3.7f}, STAR_SECOND_BEND{2, 5.3f}; // the second one from the first
constexpr float STAR_END_DEPTH = 60;                           // lets it start fast and glide in
constexpr float STAR_FLY_TIME = 1.2f;

std::string nameOfPicture(const Target& target) {
    const Picture* picture = target.getView();
    return picture ? picture->name : "";
}

float random(Particles::Range range) { return engine().effectsRandom.real(range.low, range.high); }

std::vector<Vec3> pathToGoal(Vec3 from, Vec3 goal) {
    const float bend = random(TARGET_BEND);
    Bezier curve;
    // Both help points are the same, which gives a single bend. From a height of 3 with a bend of
    // .5 they lie at 2.5, from -3 at -2.5.
    curve.firstHelpPoint = curve.secondHelpPoint = from + Vec3{0, from.y > 0 ? -bend : bend};
    return curve.getPath(from, goal);
}

bool checkIsTargetNeedToFly(const Target& target) {
    // Of the removable targets just hidden statues and tulips fly; of the others, all but
    // collected bonuses.
    return target.isRemovable() ? target.isHiddenStatueTarget() || target.isTulip() : !target.isBonusCollect();
}

}

void FlyTargetsView::initialize(const LevelModel& board) {
    model = &board;
    coinFlights = &object().add<CoinFlights>();
    // One icon for each cell, so a board of 9 by 9 gets 81 and a blast that clears it can send
    // them all at once.
    for (int i = 0; i < board.levelSize.x * board.levelSize.y; ++i) {
        Object& icon = Object::create("FlyTarget", &object());
        flyTargets.push_back(&icon.add<FlyTarget>());
        icon.setActive(false);
    }
    for (int index = 0; index < std::ssize(goals); ++index) goals[static_cast<std::size_t>(index)] = getGoalTarget(index);
}

// Collected goals

void FlyTargetsView::onTargetCollect(GridPosition cell, Vec3 from, int targetKey, Target& target) {
    // Whatever can't fly is reported at once: no idle icon, no goal on the panel, or no picture
    // for the statue.
    if (checkIsTargetNeedToFly(target) && fly(cell, from, targetKey, target)) return;
    TargetFlyEnded(targetKey, nameOfPicture(target));
}

float FlyTargetsView::timeToLand() const {
    float last = 0;
    // The last one to land decides. Statues that still turn or pulse are included; extra moves,
    // the star and trails aren't.
    for (const FlyTarget* icon : flyTargets) last = std::max(last, icon->timeToLand());
    return last;
}

bool FlyTargetsView::fly(GridPosition cell, Vec3 from, int targetKey, const Target& target) {
    const auto idle = std::ranges::find_if_not(flyTargets, &FlyTarget::isFlying);
    const Object* goal = targetKey < std::ssize(goals) ? goals[static_cast<std::size_t>(targetKey)].get() : nullptr;
    if (idle == flyTargets.end() || !goal) return false;

    FlyTarget& icon = **idle;
    // Key and name are kept by value, so the end of the flight doesn't need the target again. The
    // handler is set before the start, for this flight.
    icon.TargetFlyEnded.set([this, targetKey, name = nameOfPicture(target)] { TargetFlyEnded(targetKey, name); });
    if (target.isHiddenStatueTarget()) return flyStatue(icon, cell, goal->position(), target);
    icon.startFlyByPathToTarget(pathToGoal(from, goal->position()), target);
    return true;
}

bool FlyTargetsView::flyStatue(FlyTarget& icon, GridPosition cell, Vec3 goal, const Target& target) {
    for (const auto& [key, cells] : target.hiddenStatuesTargetData) {
        // A statue leaves from its first cell; a call for another of its cells finds nothing here
        // and ends in false.
        if (cells.empty() || cells.front() != cell) continue;
        const std::optional<StatueFlyData> statue = foundNeededStatueSprite(cells);
        if (!statue) return false;
        const Cell& first = *model->getCell(cells.front()); // the last one may be a hole
        // Half the way from the first cell to the last leads to the statue's middle. For one that
        // is 2 by 3 with a view size of 1, that is half a cell across and a whole one along its
        // height.
        const Vec3 toMiddle = toWorld(cells.back() - cells.front()) * (getViewSize(first) / 2);
        icon.startStatueFly(pathToGoal(getViewPosition(first) + toMiddle, goal), *statue);
        return true;
    }
    return false;
}

// Extra moves

void FlyTargetsView::showMoreMoves(const Cell& cell) {
    constexpr float SCALE = 1.5f, LANDED_SCALE = .7f, FLY_TIME = .4f;
    constexpr int ORDER = 10;
    // A picture of its own makes the flight, so the piece in the cell isn't moved.
    Object& piece = Object::create("MoreMoves", &object());
    auto& sprite = piece.add<Sprite>();
    sprite.picture = pictureOfPiece(cell.entity->type, cell.entity->subtype);
    sprite.layer = Layer::UI;
    sprite.order = ORDER;
    const Vec3 from = getViewPosition(cell);
    piece.setPosition(from);
    moveAlong(piece, {pathToGoal(from, GetLeftPanelMovesPosition())}, FLY_TIME).ease(Easing::IN_QUAD).onComplete([] {
        SoundManager::play(SoundKeys::GOAL_INCREMENTED1);
    });
    // Two halves of .2 seconds fill the flight of .4: it is largest midway and small when it
    // lands.
    sequence(piece, {scaleTo(piece, SCALE, FLY_TIME / 2), scaleTo(piece, LANDED_SCALE, FLY_TIME / 2)});
    piece.destroy(FLY_TIME);
}

// The end of a won level

void FlyTargetsView::startStarFly(Object& star) {
    star.setActive(true);
    const Vec3 from = star.position(), end = getTopPanelStarPosition();
    Bezier curve;
    curve.firstHelpPoint = Vec3{from.x, from.y} + STAR_BEND;
    // From (0, 0) the help points are (5, -3.7) and (7, 1.6): the star dips to the right, then
    // swings up.
    curve.secondHelpPoint = curve.firstHelpPoint + STAR_SECOND_BEND;
    start(sendStarToFly(&star, curve.getPath(from, {end.x, end.y, STAR_END_DEPTH})));
}

Routine FlyTargetsView::sendStarToFly(Ref<Object> star, std::vector<Vec3> path) {
    co_await nextFrame();
    // The star isn't owned here and may have gone during the frame that was waited for.
    if (!star) co_return;
    auto* reciever = star->get<IStarReciever>();
    if (reciever) reciever->hideStarReciever();
    // The flight runs on the star, which may outlast this view, so the view is held by a Ref and
    // checked on landing.
    moveAlong(*star, {std::move(path)}, STAR_FLY_TIME).ease(Easing::IN_QUAD).onComplete([view = Ref(this), reciever] {
        if (reciever) reciever->disactivate();
        if (view) view->StarFlyEnded();
    });
}

void FlyTargetsView::showSpawnWinBonusEffect(Vec3 bonusPosition) {
    const Vec3 moves = GetLeftPanelMovesPosition(), from{moves.x, moves.y};
    Object* trail = instantiate("Prefabs/Effects/bonus_maker_trail", &object());
    if (!trail) return;
    // Put in its place before the light is switched on, so that no streak is drawn from where the
    // template stood.
    trail->setPosition(from);
    if (auto* light = trail->get<Trail>()) light->setEnabled(true);
    Bezier curve;
    curve.firstHelpPoint = curve.secondHelpPoint = from + Vec3{random(BONUS_BEND_X), random(BONUS_BEND_Y)};
    // Takes the same time whatever the distance, so bonuses near and far can be timed by one
    // constant.
    moveAlong(*trail, {curve.getPath(from, {bonusPosition.x, bonusPosition.y})}, WIN_BONUS_FLY_TIME).ease(Easing::LINEAR);
}
