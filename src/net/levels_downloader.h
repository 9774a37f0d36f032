#pragma once

#include "board/model/level_file.h"
#include "core/app_services.h"
#include "engine/ref.h"
#include "net/server_command.h"

struct GetLevelsCommand {
    static constexpr std::string_view name = "getLevels";
    struct Data {
        std::vector<LevelContainerVO> rows;
        int count = 0, page = 0, limit = 0; // rows on all pages; this page; rows on a page
        template <class J> void json(J& j) { j("rows", rows), j("count", count), j("page", page), j("limit", limit); }
    };
    using Response = ServerResponse<Data>;
    static constexpr std::size_t replyLimit = 8 << 20;

    int timestamp = 0, page = 0, limit = 0;
    int level = 0, maxLevel = 0; // the highest one held; the highest one wanted
    template <class J> void json(J& j) {
        j("timestamp", timestamp), j("page", page), j("limit", limit), j("level", level), j("maxLevel", maxLevel);
    }
};

// Fetches the level files that are newer than the last complete download, page by page.
class LevelsDownloader : public ILevelsDownloader, public Tracked {
public:
    LevelsDownloader(ILevelPersistenceManager& levelPersistenceManager, std::unique_ptr<ITimestampHolder> timestampHolder,
                     const ILevelPersistenceMetadata& levelPersistenceMetadata, const IConfigProvider& configProvider);
    double loadPercent() const override { return percent; }
    bool isLoading() const override { return isWaiting; } // for the first page
    void startDownload() override;
    void askForMissing(int level) override;
    void askForMore();          // where newer documents offer levels above the last one asked for
    void update(float seconds); // stores one level a frame: the player may be playing

private:
    struct Page {
        GetLevelsCommand asked;
        GetLevelsCommand::Data data;
        std::size_t stored = 0; // of its rows
    };
    bool isRunning() const { return isWaiting || (percent > 0 && percent < 1); }
    int lastLevelHeld() const;
    void load(const GetLevelsCommand& page);
    void onPageReceived(const GetLevelsCommand& asked, GetLevelsCommand::Response& response);
    void onPageStored(const Page& page);
    void onError(const std::string& error);

    ILevelPersistenceManager& levelPersistenceManager;
    const std::unique_ptr<ITimestampHolder> timestampHolder; // of the last complete download
    const ILevelPersistenceMetadata& levelPersistenceMetadata;
    const IConfigProvider& configProvider;
    std::optional<Page> received; // and not stored yet
    double percent = 0;
    bool isWaiting = false;
    int maxLevel = 0; // that was asked for last
    int maxTimestamp = 0;
    int lastMissing = 0; // level that was asked for by itself
};
