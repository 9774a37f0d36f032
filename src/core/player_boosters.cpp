/*
 * Keeps a free and a paid stock for each booster type and handles their use, purchase and saved
 * form. Changes of a count in play go through the private setCount(), which limits the number and
 * tells the listeners; reading a profile fills the stocks directly and tells nobody. Use takes
 * from the free stock first, and purchases for coins add to it. Prices come from the economy
 * document, and the coins are a matter for GameSession.
 */
#include "core/player_boosters.h"
#include "core/booster_rules.h"
#include "core/session.h"

#include <algorithm>

namespace {

// What differs between the two collections. The general form has no body, so another type doesn't
// compile.
template <class Type> struct Family;
template <> struct Family<InGameBoosterTypes> {
    using Prices = InGameBoostersPriceConfig;
    static constexpr CoinsSpentReason PURCHASE = CoinsSpentReason::BUY_IN_GAME_BOOSTER;
    static constexpr std::string_view OLD_LIST = "inGameBoosters";
};
template <> struct Family<PreGameBoosterTypes> {
    using Prices = PreGameBoostersPriceConfig;
    static constexpr CoinsSpentReason PURCHASE = CoinsSpentReason::BUY_BOOSTER;
    static constexpr std::string_view OLD_LIST = "boosters";
};

// The enum value is the place in the array. A value out of range is caught by at(), which throws.
template <class Type> std::size_t placeOf(Type type) { return static_cast<std::size_t>(type); }

}

// Counts

template <class Type> int PlayerBaseBoosters<Type>::getCount(Type type, bool needFree) const {
    return (needFree ? freeBoosters : paidBoosters).at(placeOf(type)).count;
}

// Takes 64 bits so that a sum too large for an int arrives whole at Amount::of(). Listeners get
// the total of both stocks, and only after signOnActions(), even when the number is the same as
// before.
template <class Type> void PlayerBaseBoosters<Type>::setCount(Stocks& stocks, Type type, std::int64_t count) {
    stocks.at(placeOf(type)).count = Amount::of(count);
    if (isSigned) boosterCountChanged(type, getOverallCountByType(type));
}

template <class Type> void PlayerBaseBoosters<Type>::setCount(Type type, int count) { setCount(freeBoosters, type, count); }

template <class Type> void PlayerBaseBoosters<Type>::addBoostersByType(Type type, int countToAdd, bool needFreeBoosters) {
    // One operand is widened before the addition: two billion and two billion would overflow an
    // int.
    setCount(needFreeBoosters ? freeBoosters : paidBoosters, type, std::int64_t{countToAdd} + getCount(type, needFreeBoosters));
}

// Adds to what is there instead of replacing it, so it belongs on a fresh profile.
template <class Type> void PlayerBaseBoosters<Type>::addInitialInventory(const InitialInventoryConfig& inventory) {
    for (const Type type : VALUES<Type>) addBoostersByType(type, inventory.*rulesOf(type).initial, true);
}

// Use

template <class Type> bool PlayerBaseBoosters<Type>::isEnabled(Type type) const {
    return freeBoosters.at(placeOf(type)).isEnabled || paidBoosters.at(placeOf(type)).isEnabled;
}

template <class Type> bool PlayerBaseBoosters<Type>::changeBoosterState(Type type, bool state) {
    // Told before the change, so a listener that calls isEnabled() still sees the old state.
    onChangedBoosterState(type, state);
    const bool isFreeOneOn = freeBoosters.at(placeOf(type)).changeState(state);
    // The paid stock is switched on only when the free one could not be: with 0 free and 2 paid,
    // the paid one goes on. Switching off reaches both, since the free one then answers false.
    return isFreeOneOn || paidBoosters.at(placeOf(type)).changeState(state);
}

template <class Type> void PlayerBaseBoosters<Type>::boosterWasUsed(Type type) {
    // With 0 free and 2 paid, one paid booster is taken. When both are empty no count changes, but
    // the booster is still switched off and the use still tracked.
    const bool isFreeOne = getCount(type, true) > 0;
    if (getCount(type, isFreeOne) > 0) addBoostersByType(type, -1, isFreeOne);
    changeBoosterState(type, false);
    service<ITrackingSystem>().Invoke(rulesOf(type).use, {});
}

// Purchase

template <class Type> int PlayerBaseBoosters<Type>::getPriceByType(Type type) const {
    return typename Family<Type>::Prices(service<IConfigProvider>()).getPrice(type);
}

template <class Type> int PlayerBaseBoosters<Type>::getAddAmmountByType(Type type) const {
    return typename Family<Type>::Prices(service<IConfigProvider>()).getAmmount(type);
}

template <class Type> std::string_view PlayerBaseBoosters<Type>::getBoosterEventName(Type type) { return rulesOf(type).purchase; }

template <class Type> bool PlayerBaseBoosters<Type>::tryToBuy(Type type) {
    GameSession& session = *GameSession::Instance();
    if (!session.canWeBuy(Family<Type>::PURCHASE, getBoosterEventName(type), getPriceByType(type))) return false;
    // Reached only when the session agreed. What coins buy goes to the free stock; the paid one is
    // for packs.
    addBoostersByType(type, getAddAmmountByType(type), true);
    return true;
}

// Saved form

template <class Type> void PlayerBaseBoosters<Type>::StocksForm::read(const JsonValue& from, Stocks& into) {
    // No value leaves the stocks as they were, whereas an empty list clears them.
    if (from.kind() == JsonKind::NONE) return;
    into = {};
    const auto list = from.as<std::vector<StoredBooster>>();
    // Going backwards lets the first entry be written last: counts 3 and 5 for the same type end
    // as 3.
    for (auto stored = list.rbegin(); stored != list.rend(); ++stored) // of equal types the first one counts
        if (stored->type >= 0 && placeOf(stored->type) < into.size())
            into[placeOf(stored->type)] = {.count = stored->count, .unknownMembers = stored->unknownMembers};
    // Types past the end of the array are kept for write(). Negative ones, such as the -1 of an
    // entry without a type, are dropped.
    std::ranges::copy_if(list, std::back_inserter(into.ofNewerGames),
                         [&](const StoredBooster& one) { return one.type >= std::ssize(into); });
}

template <class Type> void PlayerBaseBoosters<Type>::StocksForm::write(JsonWriter& to, const Stocks& stocks) {
    std::vector<StoredBooster> list;
    // The size of the list before each addition is the type's number, so the order of the stocks
    // must follow the enum. Empty stocks are written too.
    for (const PlayerBoosterStock& stock : stocks)
        list.push_back({static_cast<int>(list.size()), stock.count, stock.unknownMembers});
    list.insert(list.end(), stocks.ofNewerGames.begin(), stocks.ofNewerGames.end());
    to.write(list);
}

template <class Type> void PlayerBaseBoosters<Type>::wasRead(const JsonValue& from) {
    // An old list replaces the free stock that was just read, and the paid one stays.
    if (const auto old = from.find(Family<Type>::OLD_LIST)) StocksForm::read(*old, freeBoosters);
    unknownMembers.erase(std::string(Family<Type>::OLD_LIST)); // or it would bring them back at every start
}

// The definitions above are visible only here, so each type in use must be instantiated here.
template class PlayerBaseBoosters<InGameBoosterTypes>;
template class PlayerBaseBoosters<PreGameBoosterTypes>;
