/*
 * Sends coins along Bezier curves, drawing them from a pool that grows to at most 20. Both public
 * flights build a path and hand it to startCoinsFly, which reserves a coin and starts one routine
 * for each. The routine raises CoinFlyStart when its coin sets off and CoinFlyEnded when it lands,
 * and later gives the coin back.
 */
#include "board/view/coin_flights.h"

#include "core/sound_manager.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/tween.h"

#include <algorithm>

namespace {

constexpr std::size_t MOST_COINS = 20;
constexpr int COINS_PER_AWARD = 5, COINS_IN_A_ROW = 8; // on the way to the wallet
constexpr float FLY_TIME = 1.6f, TIME_TO_HIDE = .2f, DELAY_FROM_RAINBOW = 1.5f;
constexpr Vec3 TOP_PANEL_BEND{-2, .7f}, TOP_PANEL_SECOND_BEND{-1, .3f};

}

void CoinFlights::flyCoinsFromField(Vec3 from, int award, BonusTypes source) {
    // One coin carries the whole award. Both help points are the same random spot near the start,
    // so repeated flights differ in their curve.
    if (award == 0) return;
    auto& random = engine().effectsRandom;
    Bezier curve;
    curve.firstHelpPoint = curve.secondHelpPoint = Vec3{from.x + random.real(.3f, 1.5f), from.y + random.real(-2.3f, .5f)};
    const Vec3 to = getCoinsFinishPosition();
    startCoinsFly(1, award, curve.getPath({from.x, from.y}, {to.x, to.y}),
                  source == BonusTypes::RAINBOW ? DELAY_FROM_RAINBOW : 0);
}

// Whole fives, at most 8 coins: an award of 4 gives 0, 12 gives 2 and 100 gives 8.
int CoinFlights::coinsForTopPanel(int award) { return std::min(award / COINS_PER_AWARD, COINS_IN_A_ROW); }

int CoinFlights::flyCoinToTopPanel(Vec3 from, Vec3 to, int award) {
    const int count = coinsForTopPanel(award);
    Bezier curve;
    curve.firstHelpPoint = Vec3{from.x, from.y} + TOP_PANEL_BEND;
    curve.secondHelpPoint = curve.firstHelpPoint + TOP_PANEL_SECOND_BEND;
    // The check also keeps award from being divided by zero; 12 flies as two coins of 6.
    return count > 0 ? startCoinsFly(count, award / count, curve.getPath({from.x, from.y}, {to.x, to.y}), 0) : 0;
}

int CoinFlights::startCoinsFly(int count, int value, std::vector<Vec3> path, float delay) {
    for (int i = 0; i < count; ++i) {
        const std::size_t coin = freeCoin();
        // The pool is used up: the number that did set off is returned, which may be less than
        // count.
        if (coin == coins.size()) return i;
        // Reserved now and not at take-off, or the next turn of the loop would pick the same coin
        // while it waits for its delay.
        coins[coin].isFlying = true;
        start(sendCoinsToFly(coin, value, path, delay + TIME_BETWEEN_COINS * static_cast<float>(i)));
    }
    return count;
}

std::size_t CoinFlights::freeCoin() {
    const auto idle = std::ranges::find(coins, false, &Coin::isFlying);
    if (idle == coins.end() && coins.size() < MOST_COINS) {
        coins.push_back({instantiate("Prefabs/Effects/coin_fly", &object())});
        coins.back().object->setActive(false);
        return coins.size() - 1;
    }
    return static_cast<std::size_t>(idle - coins.begin());
}

// Path and coin are taken by value because the routine outlives its caller. The coin is an index,
// as the vector may move its elements when it grows during a wait.
Routine CoinFlights::sendCoinsToFly(std::size_t coin, int value, std::vector<Vec3> path, float delay) {
    if (delay > 0) co_await seconds(delay);
    Object& object = *coins[coin].object;
    object.setPosition(path.front());
    object.setActive(true);
    CoinFlyStart(value);
    co_await moveAlong(object, {std::move(path)}, FLY_TIME).ease(Easing::LINEAR);
    CoinFlyEnded(value);
    SoundManager::play(SoundKeys::COIN_HITS_TARGET);
    // The coin rests on its target for a moment and stays reserved until it is hidden.
    co_await seconds(TIME_TO_HIDE);
    object.setActive(false);
    coins[coin].isFlying = false;
}
