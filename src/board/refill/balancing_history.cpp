/*
 * Keeps the player's record in one small file and updates it as the events of an attempt come in.
 * A recorder loads the record when it is built, changes its own copy and writes the whole copy
 * back after each event. Building it moves the start date only in memory; onStartLevel then sets
 * the rows up for the level and saves, so it has to come before any result. Purchases need no
 * recorder: they go through the file, and the event passes them on to recorders that are alive.
 */
#include "board/refill/balancing_history.h"

#include "core/app_services.h"
#include "core/profile_services.h"
#include "core/rtba_config.h"
#include "core/session.h"
#include "engine/event.h"
#include "engine/services.h"

#include <cstring>

namespace {

constexpr const char* FILE_NAME = "/LaPDfAlg.dat";
constexpr std::string_view MARKER = "RTBA";
constexpr std::int32_t VERSION = 1;

// A purchase reaches the record of an attempt that is under way, too: that would write its own over it.
Event<void(const GFF_RTBA_EventsData&)> purchased;

std::string path() { return engine().files.dataFolder + FILE_NAME; }
std::int64_t now() { return engine().clock.utcTicks() + engine().clock.localOffset(); }
std::shared_ptr<const RtbaConfig> config() { return service<IConfigProvider>().getConfig<RtbaConfig>(); }

// Reading and writing share this list, so its order is the layout of the file. A changed order of
// equally sized fields would still pass the size check in load and be misread, unless VERSION
// changes with it.
template <class Record, class Visit> void visitFields(Record& record, const Visit& visit) {
    visit(record.currLevelId), visit(record.looseInARow), visit(record.winsInARow), visit(record.currLevelCoinsSpent);
    visit(record.isPlayerPurchasing), visit(record.dateOfLastInAppPurchase), visit(record.dateOfCurrLevelStart);
    visit(record.differenceBetweenLevelsStart), visit(record.additionalMovesBuyedOnLevel);
    visit(record.playTriesWithoutPenaltiesAfterBuyForRealMoney);
}

// Fields follow each other as raw bytes without padding: 4 for the marker, 4 for the version and
// 49 for the fields, 57 in all with a bool of one byte.
std::string toBytes(const GFF_RTBA_EventsData& record) {
    std::string bytes(MARKER);
    const auto add = [&](const auto& value) { bytes.append(reinterpret_cast<const char*>(&value), sizeof value); };
    add(VERSION);
    visitFields(record, add);
    return bytes;
}

std::optional<GFF_RTBA_EventsData> load() { // none: there is no such file, or it holds something else
    const std::optional<std::string> bytes = engine().files.read(path());
    GFF_RTBA_EventsData record;
    // A default record supplies both the size and the first bytes that are expected, so a file cut
    // short or of another version is refused as a whole, not read in part.
    const std::string blank = toBytes(record);
    const std::size_t begin = MARKER.size() + sizeof VERSION;
    if (!bytes || bytes->size() != blank.size() || !bytes->starts_with(std::string_view(blank).substr(0, begin)))
        return std::nullopt;
    const char* next = bytes->data() + begin;
    visitFields(record, [&]<class T>(T& value) {
        // Only 0 and 1 are sure to be valid as the stored form of a bool, so the byte is compared
        // and not copied.
        if constexpr (std::is_same_v<T, bool>)
            value = *next != 0;
        else
            std::memcpy(&value, next, sizeof value);
        next += sizeof value;
    });
    return record;
}

void write(const GFF_RTBA_EventsData& record) { engine().files.write(path(), toBytes(record)); }

}

RTBA_EventsRecorder::RTBA_EventsRecorder() {
    if (const auto known = load()) {
        record = *known;
        // Needs the old start date, so it must run before the line below replaces it. Without a
        // file the span stays 0.
        record.differenceBetweenLevelsStart = now() - record.dateOfCurrLevelStart;
    }
    record.dateOfCurrLevelStart = now();
    purchased.add(this, [this](const GFF_RTBA_EventsData& purchase) {
        record.isPlayerPurchasing = purchase.isPlayerPurchasing;
        record.dateOfLastInAppPurchase = purchase.dateOfLastInAppPurchase;
        record.playTriesWithoutPenaltiesAfterBuyForRealMoney = purchase.playTriesWithoutPenaltiesAfterBuyForRealMoney;
    });
}

void RTBA_EventsRecorder::onStartLevel(int levelID) {
    // Playing the same level again ends a row of wins but keeps its losses and coins. After two
    // losses on level 40, starting 40 keeps looseInARow at 2, and starting 41 clears it while
    // winsInARow stays.
    if (levelID == record.currLevelId)
        record.winsInARow = 0;
    else {
        record.currLevelId = levelID;
        record.looseInARow = 0;
        record.currLevelCoinsSpent = 0;
    }
    record.additionalMovesBuyedOnLevel = 0;
    checkUsing_RTBA_Data();
    save();
}

// A result that breaks a row of the other kind only ends that row.
void RTBA_EventsRecorder::onLevelTargetsComplete() {
    // Must look at the losses before they are cleared. After three losses a win leaves both rows
    // at 0, and only the next win counts as 1.
    record.winsInARow = record.looseInARow > 0 ? 0 : record.winsInARow + 1;
    record.looseInARow = 0;
    checkUsing_RTBA_Data();
    removeOneMorePlayerTry();
}

// Leaves the count of attempts without penalties alone; removeOneMorePlayerTry takes that one off
// separately, while a win does it by itself.
void RTBA_EventsRecorder::onLevelLost() {
    record.looseInARow = record.winsInARow > 0 ? 0 : record.looseInARow + 1;
    record.winsInARow = 0;
    checkUsing_RTBA_Data();
    save();
}

void RTBA_EventsRecorder::onMovesBuyed(int price) {
    ++record.additionalMovesBuyedOnLevel;
    record.currLevelCoinsSpent += static_cast<float>(price);
    checkUsing_RTBA_Data();
    save();
}

void RTBA_EventsRecorder::onInGameBoosterBuyed(int price) {
    record.currLevelCoinsSpent += static_cast<float>(price);
    save();
}

void RTBA_EventsRecorder::removeOneMorePlayerTry() {
    --record.playTriesWithoutPenaltiesAfterBuyForRealMoney;
    save();
}

void RTBA_EventsRecorder::onInAppPurchase() {
    // Starts from the file, since a purchase can come while no recorder exists. Without a usable
    // file a default record is written.
    GFF_RTBA_EventsData record = load().value_or(GFF_RTBA_EventsData{});
    record.isPlayerPurchasing = true;
    record.dateOfLastInAppPurchase = now();
    record.playTriesWithoutPenaltiesAfterBuyForRealMoney = config()->rtbaPenaltyImmune.numberOfImmuneAttemptsAfterInAppPurchase;
    write(record);
    purchased(record);
}

// Beginners are neither helped nor held back, whichever level they play again.
void RTBA_EventsRecorder::checkUsing_RTBA_Data() {
    if (service<ILevelProgression>().getCurrentLevel() >= config()->levelToEnableRTBA) return;
    // Runs before the save in its callers, so the zeros reach the file too. Coins, dates and
    // purchases are kept.
    record.winsInARow = record.looseInARow = record.additionalMovesBuyedOnLevel = 0;
}

void RTBA_EventsRecorder::save() const { write(record); }
