/*
 * Registers the services that store, describe and load levels, and the one for the player's field
 * behaviour. The level services build on each other: the loader takes the persistence manager,
 * which joins the embedded levels with a cache folder.
 */
#include "app/start_up.h"
#include "board/matching/player_field_behaviour_manager.h"
#include "board/model/level_storage.h"
#include "engine/services.h"
#include "engine/text.h"

namespace {
constexpr std::string_view EMBEDDED_LEVELS = "Data/Levels";
}

void startUp::boardStatistics() {
    registerIfAbsent<IPlayerFieldBehaviourManager>([] { return std::make_unique<PlayerFieldBehaviourManager>(); });
}

void startUp::levelStorage() {
    // Built once for both services below, so that levels and their metadata come from the same two
    // folders.
    const std::string cachePath = concat(engine().files.cacheFolder, "/Levels"), embedded(EMBEDDED_LEVELS);
    // These factories capture the local paths by reference, so they have to run before this
    // function returns.
    registerIfAbsent<ILevelPersistenceManager>([&] {
        return std::make_unique<EmbeddedLevelPersistenceManager>(embedded, std::make_unique<LevelPersistenceManager>(cachePath));
    });
    registerIfAbsent<ILevelPersistenceMetadata>([&] {
        return std::make_unique<GameLevelsMetadata>(std::make_unique<EmbeddedLevelsMetadata>(embedded),
                                                    std::make_unique<LevelPersistenceMetadata>(cachePath),
                                                    service<IConfigProvider>());
    });
}

void startUp::levelLoading() {
    // The factory asks for the persistence manager, which must be registered by the time it runs.
    registerIfAbsent<ILevelLoader>([] { return std::make_unique<CachedLevelLoader>(service<ILevelPersistenceManager>()); });
}
