// Coins for what fires after a level has been won.
#pragma once

#include "board/model/types.h"

class IConfigProvider;

class ICoinsAwardConfig {
public:
    virtual ~ICoinsAwardConfig() = default;
    virtual int getCoinsForBonus(BonusTypes bonusType) const = 0;
    virtual int getCoinsForMatches(int count) const = 0;
};

class CoinsAwardConfig : public ICoinsAwardConfig {
public:
    explicit CoinsAwardConfig(const IConfigProvider& configProvider) : configProvider(configProvider) {}
    int getCoinsForBonus(BonusTypes bonusType) const override;
    int getCoinsForMatches(int) const override { return 0; } // plain matches earn none

private:
    const IConfigProvider& configProvider;
};
