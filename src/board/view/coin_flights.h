// The coins of a won level: what its special pieces earn flies to the count above the board, and all of it to the wallet.
#pragma once

#include "board/model/types.h"
#include "board/view/bezier.h"
#include "engine/event.h"
#include "engine/object.h"

class CoinFlights : public Component {
public:
    Event<void(int value)> CoinFlyStart, CoinFlyEnded; // of each coin
    Event<Vec3()> getCoinsFinishPosition;              // of those from the board

    void flyCoinsFromField(Vec3 from, int award, BonusTypes source);
    static int coinsForTopPanel(int award);
    int flyCoinToTopPanel(Vec3 from, Vec3 to, int award); // how many set off
    static constexpr float TIME_BETWEEN_COINS = .35f;     // seconds

private:
    struct Coin {
        Ref<Object> object;
        bool isFlying = false; // or waits for its turn
    };
    int startCoinsFly(int count, int value, std::vector<Vec3> path, float delay);
    Routine sendCoinsToFly(std::size_t coin, int value, std::vector<Vec3> path, float delay);
    std::size_t freeCoin(); // past the end: all of them fly
    std::vector<Coin> coins;
};
