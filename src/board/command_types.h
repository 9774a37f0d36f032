// Every command of the board by name, with what it takes and what it completes with.
#pragma once

#include "board/model/types.h"

#include <memory>
#include <vector>

class Cell;
struct InGameBoosterCommandReturnValue;
struct SearchMatchesReturnObject;

enum class CommandTypes {
    SEARCH_MATCHES,
    SHUFFLE_ENTITIES,
    WIN_ANIMATION_COMMAND, // run in every step of the win; completes once, when all is over
    ADD_DEBUG_BONUS_RANDOMLY,
    ADD_DEBUG_BONUS_ON_POSITION,
    PRE_GAME_BOOSTS,
    END_GAME_BOOSTS,
    P_CONVERT_AND_EXPLODE,
    P_FALL_DOWN,
    P_SWITCH_ENTITIES,
    P_BONUS_ACTIVATION,
    P_ADD_WALLPAPER,
    P_CHECK_GAMEFIELD_STABLE_AND_FILLED,
    P_PROCESS_ALGORITHM,
    SHOW_HINTS_COMMAND,
    ADD_BOTTLE_BONUSES,
    USE_HAMMER,
    USE_DICE,
    USE_TRAIN,
    USE_FIREWORK,
    PIE_DESTROY
};

template <class TAKES, class GIVES = void()> struct Contract {
    using Takes = TAKES;
    using Gives = GIVES;
};
template <CommandTypes> struct ContractOf : Contract<void()> {}; // one without a line below takes and gives nothing

// Moves. Without a destination a special piece was tapped.
template <>
struct ContractOf<CommandTypes::P_SWITCH_ENTITIES> : Contract<void(Cell& start, Cell* destination), void(bool isMade)> {};
template <> struct ContractOf<CommandTypes::P_BONUS_ACTIVATION> : Contract<void(Cell& start, Cell* destination)> {};
template <>
struct ContractOf<CommandTypes::SEARCH_MATCHES>
    : Contract<void(bool keepAllCombinations), void(const SearchMatchesReturnObject& found)> {};
template <> struct ContractOf<CommandTypes::SHUFFLE_ENTITIES> : Contract<void(), void(bool hasMove)> {};
template <> struct ContractOf<CommandTypes::PIE_DESTROY> : Contract<void(Cell& pie)> {};

// Boosters
using GivesBoosterResult = void(const InGameBoosterCommandReturnValue& result);
template <> struct ContractOf<CommandTypes::USE_HAMMER> : Contract<void(Cell& target), GivesBoosterResult> {};
template <> struct ContractOf<CommandTypes::USE_DICE> : Contract<void(), GivesBoosterResult> {};
template <> struct ContractOf<CommandTypes::USE_TRAIN> : Contract<void(Cell& target), GivesBoosterResult> {};
template <> struct ContractOf<CommandTypes::USE_FIREWORK> : Contract<void(Cell& target), GivesBoosterResult> {};
template <> struct ContractOf<CommandTypes::END_GAME_BOOSTS> : Contract<void(const std::vector<BonusTypes>& bought)> {};

// Developers' panels
template <> struct ContractOf<CommandTypes::ADD_DEBUG_BONUS_RANDOMLY> : Contract<void(BonusTypes type)> {};
template <>
struct ContractOf<CommandTypes::ADD_DEBUG_BONUS_ON_POSITION> : Contract<void(Cell& cell, EntityTypes type, int subtype)> {};
