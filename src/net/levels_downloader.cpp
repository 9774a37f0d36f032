/*
 * Downloads level files page by page and stores them one row a frame. startDownload asks for the
 * first page, onPageReceived checks a reply and parks it, update stores its rows, and onPageStored
 * asks for the next page or ends the download. Only one page is held at a time, and the next is
 * requested once it is stored. The timestamp moves forward only at the end, so a download that
 * breaks off is asked for again from the old one.
 */
#include "net/levels_downloader.h"
#include "core/profile_services.h"
#include "core/reward_configs.h"
#include "core/session.h"
#include "engine/services.h"

#include <algorithm>

namespace {

constexpr int START_PAGE = 1, LEVELS_LIMIT = 200; // rows on a page
constexpr int MOST_PAGES = 100;

// Without this an odd answer would end the download as if it were complete, or let it ask for ever.
std::optional<std::string> faultOf(const GetLevelsCommand& asked, const GetLevelsCommand::Response& response) {
    // Comes first, as the checks below read the data of a successful reply.
    if (response.status_code != StatusCode::SUCCESS) return describe(response.status_code);
    // One that speaks of no pages holds them all.
    if (asked.page == START_PAGE && !response.data->rows.empty() && response.data->count == 0) return std::nullopt;
    if (response.data->page != asked.page) return concat("page ", response.data->page, " instead of page ", asked.page);
    // With a limit of 0, page times limit would stay 0 and the count would never be reached.
    if (response.data->limit < 1) return "pages without rows";
    if (response.data->page > MOST_PAGES) return "pages without end";
    return std::nullopt;
}

}

LevelsDownloader::LevelsDownloader(ILevelPersistenceManager& levelPersistenceManager,
                                   std::unique_ptr<ITimestampHolder> timestampHolder,
                                   const ILevelPersistenceMetadata& levelPersistenceMetadata,
                                   const IConfigProvider& configProvider)
    : levelPersistenceManager(levelPersistenceManager),
      timestampHolder(std::move(timestampHolder)),
      levelPersistenceMetadata(levelPersistenceMetadata),
      configProvider(configProvider) {}

void LevelsDownloader::startDownload() {
    percent = 0;
    isWaiting = true;
    // Remembered so that askForMore can tell whether newer configs offer higher levels than this
    // download asked for.
    maxLevel = configProvider.getConfig<LevelsConfig>()->maxLevel;
    onDownloadStarted();
    load({.timestamp = timestampHolder->timestamp,
          .page = START_PAGE,
          .limit = LEVELS_LIMIT,
          .level = lastLevelHeld(),
          .maxLevel = maxLevel});
}

// The server sends what lies above it. Where the player's level is damaged, or was cleared from the cache, that comes again.
int LevelsDownloader::lastLevelHeld() const {
    const LevelID current = service<ILevelProgression>().getCurrentLevelId();
    const bool isHere = levelPersistenceManager.getLevel(current).has_value();
    const int last = levelPersistenceMetadata.getMaxLevel().id;
    // If the highest level held is 120 but the current level 80 is missing, this gives 79, so that
    // 80 is sent again.
    return isHere ? last : std::min(last, current.id - 1);
}

void LevelsDownloader::askForMore() {
    if (!isRunning() && configProvider.getConfig<LevelsConfig>()->maxLevel > maxLevel) startDownload();
}

// Once, unless the download fails: one that no game can play would bring all that follow it with each tap.
void LevelsDownloader::askForMissing(int level) {
    const bool isOffered = level <= configProvider.getConfig<LevelsConfig>()->maxLevel;
    if (!isOffered || level == lastMissing || isRunning()) return;
    // Set before the start, because the request can fail at once and onError then resets it to
    // allow another try.
    lastMissing = level;
    startDownload();
}

void LevelsDownloader::load(const GetLevelsCommand& page) {
    // The request is copied into the callback, where the reply's page number is compared with it.
    sendCommand(
        page, *this, [this, page](GetLevelsCommand::Response& response) { onPageReceived(page, response); },
        [this](const std::string& error) { onError(error); });
}

void LevelsDownloader::onPageReceived(const GetLevelsCommand& asked, GetLevelsCommand::Response& response) {
    if (const auto fault = faultOf(asked, response)) return onError(*fault);
    received = Page{asked, *std::move(response.data)};
}

void LevelsDownloader::update(float) {
    if (!received) return;
    // The page is taken out of received before it is handled, leaving room for the next one. A
    // page without rows ends up here at the next update.
    if (received->stored == received->data.rows.size()) return onPageStored(*std::exchange(received, std::nullopt));
    const LevelContainerVO& row = received->data.rows[received->stored++];
    // Gathered over all pages, but kept apart from the holder until the last one is stored.
    maxTimestamp = std::max(maxTimestamp, row.timestamp);
    levelPersistenceManager.setLevel(row);
}

void LevelsDownloader::onPageStored(const Page& page) {
    isWaiting = false;
    const GetLevelsCommand::Data& data = page.data;
    // With 450 rows at 200 a page, page 2 gives 400 and page 3 is requested; page 3 gives 600 and
    // the download ends. The wide type keeps the product from overflowing. A reply that speaks of
    // no pages gives 0 of 0 and ends too.
    const std::int64_t rows = std::int64_t{data.page} * data.limit;
    if (rows < data.count) {
        // Above 0 and below 1, which is what keeps isRunning true between pages.
        percent = static_cast<double>(rows) / data.count;
        GetLevelsCommand next = page.asked;
        ++next.page;
        // The server may have chosen a smaller page than was asked for; going on with its limit
        // keeps the page numbers in step with the rows.
        next.limit = data.limit;
        return load(next);
    }
    // Has to come before askForMore, which does nothing while a download counts as running.
    percent = 1;
    timestampHolder->timestamp = std::max(timestampHolder->timestamp, maxTimestamp);
    onDownloadComplete();
    askForMore();
}

void LevelsDownloader::onError(const std::string& error) {
    engine().log.info(concat("[LevelsDownloader] unnable to load levels : ", error));
    isWaiting = false;
    percent = 0;
    lastMissing = 0;
    // Listeners hear of the end after a failure too; loadPercent is then 0 instead of 1.
    onDownloadComplete();
}
