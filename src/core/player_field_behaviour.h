// What the player had in front of them in a level, and what they did with it. Sent along when the level ends.
#pragma once

#include <memory>
#include <span>
#include <string_view>

class LevelModel;
struct Combination;
struct PlayerFieldBehaviourData;

// Counts arrive by two routes: addValue changes one counter by its name, while the recording
// method takes the board with two lists of combinations. Both end up in the one record that
// collectedData hands out.
class IPlayerFieldBehaviourManager {
public:
    virtual ~IPlayerFieldBehaviourManager() = default;
    // Test the pointer before use, for it can be empty. A holder can read the counts but not
    // change them, and shares ownership, so the record lives at least as long as the pointer is
    // kept.
    virtual std::shared_ptr<const PlayerFieldBehaviourData> collectedData() const = 0; // none before the first count
    virtual void startLevel() = 0;
    // The name is plain text at run time, so the compiler can't notice a misspelt or outdated one.
    virtual void addValue(std::string_view name, int value) = 0; // name: a member of PlayerFieldBehaviourData
    // After each refill: the moves that were possible before it, and those it has prepared.
    virtual void recordPossibleCombinationsToPlayerBehaviourData(const LevelModel& model,
                                                                 std::span<const Combination> readyCombinations,
                                                                 std::span<const Combination> preparedCombinations) = 0;
};

// Every counter starts at zero. Four special kinds make ten unordered pairs: four of a kind and
// six mixed. A pair's name puts the kinds in the order rocket, glider, bomb, rainbow, so a bomb
// beside a rocket belongs to RocketBomb, and there is no BombRocket.
struct PlayerFieldBehaviourData {
    // Possible on the board
    int match3OnField = 0, possibleRocketOnField = 0, possibleGliderOnField = 0, possibleBombOnField = 0,
        possibleRainbowOnField = 0;
    // Pairs of special pieces side by side
    int readyRocketRocketOnField = 0, readyRocketGliderOnField = 0, readyRocketBombOnField = 0, readyRocketRainbowOnField = 0,
        readyGliderGliderOnField = 0, readyGliderBombOnField = 0, readyGliderRainbowOnField = 0, readyBombBombOnField = 0,
        readyBombRainbowOnField = 0, readyRainbowRainbowOnField = 0;
    // Made by the player's swaps
    int assembledMatch3 = 0, assembledRocket = 0, assembledBomb = 0, assembledGlider = 0, assembledRainbow = 0;
    // Pairs fired together
    int explodedRocketRocket = 0, explodedRocketGlider = 0, explodedRocketBomb = 0, explodedRocketRainbow = 0,
        explodedGliderGlider = 0, explodedGliderBomb = 0, explodedGliderRainbow = 0, explodedBombBomb = 0,
        explodedBombRainbow = 0, explodedRainbowRainbow = 0;

    // Each key repeats its member's name letter for letter. A new counter needs its own line here,
    // or J never sees it; a renamed one needs its key and the names given to addValue looked at
    // too.
    template <class J> void json(J& j) {
        j("match3OnField", match3OnField);
        j("possibleRocketOnField", possibleRocketOnField);
        j("possibleGliderOnField", possibleGliderOnField);
        j("possibleBombOnField", possibleBombOnField);
        j("possibleRainbowOnField", possibleRainbowOnField);
        j("readyRocketRocketOnField", readyRocketRocketOnField);
        j("readyRocketGliderOnField", readyRocketGliderOnField);
        j("readyRocketBombOnField", readyRocketBombOnField);
        j("readyRocketRainbowOnField", readyRocketRainbowOnField);
        j("readyGliderGliderOnField", readyGliderGliderOnField);
        j("readyGliderBombOnField", readyGliderBombOnField);
        j("readyGliderRainbowOnField", readyGliderRainbowOnField);
        j("readyBombBombOnField", readyBombBombOnField);
        j("readyBombRainbowOnField", readyBombRainbowOnField);
        j("readyRainbowRainbowOnField", readyRainbowRainbowOnField);
        j("assembledMatch3", assembledMatch3);
        j("assembledRocket", assembledRocket);
        // Bomb comes before glider in this group, unlike in the others. It does no harm, since the
        // key and not the position ties a value to its member.
        j("assembledBomb", assembledBomb);
        j("assembledGlider", assembledGlider);
        j("assembledRainbow", assembledRainbow);
        // The same ten pairs as the ready ones, in the same order.
        j("explodedRocketRocket", explodedRocketRocket);
        j("explodedRocketGlider", explodedRocketGlider);
        j("explodedRocketBomb", explodedRocketBomb);
        j("explodedRocketRainbow", explodedRocketRainbow);
        j("explodedGliderGlider", explodedGliderGlider);
        j("explodedGliderBomb", explodedGliderBomb);
        j("explodedGliderRainbow", explodedGliderRainbow);
        j("explodedBombBomb", explodedBombBomb);
        j("explodedBombRainbow", explodedBombRainbow);
        j("explodedRainbowRainbow", explodedRainbowRainbow);
    }
};
