// The gems of a match flying together into the special piece that they make. Fakes fly: the real ones are destroyed meanwhile.
#pragma once

#include "engine/drawing.h"

#include <span>

class Cell;

class ConvertTweenHandler {
public:
    static constexpr float FLIGHT_TIME = 0.38f; // seconds until the special piece takes their place

    void startConvertFlying(const Cell& cellAsTarget, std::span<Cell* const> cellsForConvertation);

private:
    static constexpr int MAX_FAKE_GEM_AMOUNT = 20;

    struct FakeGem {
        Ref<Sprite> picture, light; // the same picture once more: it begins to glow on its way
    };
    void createFakeGems(Object& board);
    const FakeGem* takeFakeGem() const; // none while all are flying

    std::vector<FakeGem> fakeGemPool; // gone with the board
};
