#include "app/absent.h"
#include "app/start_up.h"
#include "board/model/level_storage.h"
#include "core/profile_services.h"

namespace {

// Whose profile is far beyond the last level, from a device that knows more of them, plays that one and keeps the place.
struct LastLevelForAllLater : ILevelLoader {
    std::shared_ptr<const LevelVO> load(LevelID levelId) override {
        const LevelID last = service<ILevelPersistenceMetadata>().getMaxLevel();
        return stored.load(levelId.id > last.id ? last : levelId);
    }
    CachedLevelLoader stored{service<ILevelPersistenceManager>()};
};

}

void absent::levelLoader() { registerIfAbsent<ILevelLoader>(std::make_unique<LastLevelForAllLater>); }
