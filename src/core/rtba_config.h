// How new pieces are chosen, and how much the game helps by the player's record.
#pragma once

#include "core/base_config.h"

#include <vector>

struct RtbaConfig : BaseConfig {
    static constexpr std::string_view NAME = ConfigNames::RTBA_CONFIG;
    // These are three of the seven keys that json passes on below, so a key renamed there has to
    // be renamed here.
    static constexpr std::array<std::string_view, 3> MAIN_MEMBERS{"algorithm", "possibleCombinations", "readyCombinations"};

    struct Algorithm {
        float minCell = 0, maxCell = 0; // worth of a single cell
        // The keys in json are these same single letters, and case counts.
        float A = 0, B = 0, M = 0;
        float emptyPercentForAutofill = 0;
        template <class J> void json(J& j) {
            j("minCell", minCell), j("maxCell", maxCell), j("A", A), j("B", B), j("M", M);
            j("emptyPercentForAutofill", emptyPercentForAutofill);
        }
    };
    // One type serves both tables of worth, so a kind added here appears in both. Rockets have two
    // entries, rocketH and rocketV, that can be weighed apart; each other kind has one.
    struct Combinations { // worth of each kind
        float m3 = 0, rocketH = 0, rocketV = 0, glider = 0, bomb = 0, rainbow = 0;
        template <class J> void json(J& j) {
            j("m3", m3), j("rocketH", rocketH), j("rocketV", rocketV), j("glider", glider), j("bomb", bomb),
                j("rainbow", rainbow);
        }
    };
    struct RTBAAdjustmentByEvents { // percent
        float additionalMovePurchase = 0, first5Wins = 0, otherWins = 0;
        // The exception to the percent of this struct: don't add it to its neighbours or compare
        // it with them.
        float durationOfNotPlaying = 0; // hours
        float notPlayingBonus = 0, maxNotPlayingBonus = 0;
        template <class J> void json(J& j) {
            j("additionalMovePurchase", additionalMovePurchase), j("first5Wins", first5Wins), j("otherWins", otherWins);
            j("durationOfNotPlaying", durationOfNotPlaying), j("notPlayingBonus", notPlayingBonus);
            j("maxNotPlayingBonus", maxNotPlayingBonus);
        }
    };
    struct RTBAAdjustmentByBoosters {
        float boosterPenalty = 0, boostersInCoinsThreshold = 0;
        template <class J> void json(J& j) {
            j("boosterPenalty", boosterPenalty), j("boostersInCoinsThreshold", boostersInCoinsThreshold);
        }
    };
    // A whole number of attempts, unlike the fractional values in the records above.
    struct RTBAPenaltyImmune {
        int numberOfImmuneAttemptsAfterInAppPurchase = 0;
        template <class J> void json(J& j) {
            j("numberOfImmuneAttemptsAfterInAppPurchase", numberOfImmuneAttemptsAfterInAppPurchase);
        }
    };

    Algorithm algorithm;
    // Both have the same type, so mixing them up still compiles; only the names and keys keep them
    // apart.
    Combinations possibleCombinations, readyCombinations; // one move away; already on the board
    RTBAAdjustmentByEvents rtbaAdjustmentByEvents;
    RTBAAdjustmentByBoosters rtbaAdjustmentByBoosters;
    RTBAPenaltyImmune rtbaPenaltyImmune;
    // A config built without a document starts at 23 here, while the numbers in the nested records
    // start at 0.
    int levelToEnableRTBA = 23;
    template <class J> void json(J& j) {
        // This json hides the one of the base, so the base's members are passed on only through
        // this explicit call. It comes first, which puts them ahead of the ones below.
        BaseConfig::json(j);
        j("algorithm", algorithm), j("possibleCombinations", possibleCombinations), j("readyCombinations", readyCombinations);
        j("rtbaAdjustmentByEvents", rtbaAdjustmentByEvents), j("rtbaAdjustmentByBoosters", rtbaAdjustmentByBoosters);
        j("rtbaPenaltyImmune", rtbaPenaltyImmune), j("levelToEnableRTBA", levelToEnableRTBA);
    }
};

struct LevelsRtbaConfig : BaseConfig { // only travels with the others: no rule reads it
    static constexpr std::string_view NAME = ConfigNames::LEVELS_RTBA_CONFIG;
    static constexpr std::array<std::string_view, 1> MAIN_MEMBERS{"levels"};
    // All four values are whole numbers, and each entry carries its own id, so its place in the
    // list need not tell which it is.
    struct Item {
        int id = 0, loseRtbaBonus = 0, loseAttemptsThreshold = 0, extraRtbaBonus = 0;
        template <class J> void json(J& j) {
            j("id", id), j("loseRtbaBonus", loseRtbaBonus), j("loseAttemptsThreshold", loseAttemptsThreshold);
            j("extraRtbaBonus", extraRtbaBonus);
        }
    };
    std::vector<Item> levels;
    // As above, the base's members have to be passed on by hand.
    template <class J> void json(J& j) { BaseConfig::json(j), j("levels", levels); }
};
