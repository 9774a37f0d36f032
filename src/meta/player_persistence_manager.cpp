/*
 * Holds the player's profile and keeps it in one file. setPlayerData() swaps in another profile
 * and tells the listeners, load() fills one from the file, and save() writes it back.
 * saveWhatChangedHands() saves only when the counted belongings differ from those it saw last. A
 * file that can't be read in full is kept under another name before anything can overwrite it.
 */
#include "meta/player_persistence_manager.h"
#include "core/file_encryption.h"
#include "core/time_utils.h"
#include "engine/services.h"
#include "engine/text.h"

PlayerPersistenceManager::PlayerPersistenceManager(std::string_view filename, const IFileEncryption& fileSecurity,
                                                   const IConfigProvider& configProvider)
    : dataPath(concat(engine().files.dataFolder, '/', filename)), fileSecurity(fileSecurity), configProvider(configProvider) {}

void PlayerPersistenceManager::setPlayerData(std::unique_ptr<PlayerData> data) {
    const std::unique_ptr<PlayerData> old =
        std::exchange(held, std::move(data)); // lives until everybody has turned to the new one
    // The new data must not be null, as it is used right away.
    onSetPlayerData(*held);
    signOnActions();
}

void PlayerPersistenceManager::setInitialData() { setPlayerData(std::make_unique<PlayerData>(configProvider)); }

void PlayerPersistenceManager::signOnActions() {
    held->inGameBoosters.signOnActions();
    held->preGameBoosters.signOnActions();
}

void PlayerPersistenceManager::save() {
    if (held) writeTextFile(dataPath, writeJson(*held), fileSecurity);
}

void PlayerPersistenceManager::saveWhatChangedHands() {
    if (!held) return;
    std::vector<int> belongings = held->countBelongings();
    if (belongings == knownBelongings) return;
    // An empty list means that nothing was compared yet. The first call only remembers the counts,
    // and later ones save when they differ.
    const bool isFirstLook = knownBelongings.empty();
    knownBelongings = std::move(belongings);
    if (!isFirstLook) save();
}

void PlayerPersistenceManager::load() {
    if (!localDataExist()) return;
    const std::string aside = concat(dataPath, ".damaged-", TimeUtils::getUnixTimestamp());
    // A file that can't be read or decrypted gives an empty text, which isn't a record and so is
    // put aside below.
    const std::string text = readTextFile(dataPath, fileSecurity).value_or("");
    const JsonDocument document(text);
    if (document.fault() || document.root().kind() != JsonKind::RECORD) {
        engine().log.error(concat("[PlayerPersistenceManager] can't read [", dataPath, "]; it is kept as [", aside, "]"));
        engine().files.move(dataPath, aside);
        // Whatever profile was held before the call stays.
        return;
    }

    auto loaded = std::make_unique<PlayerData>();
    document.root().read(*loaded);
    // The fault is asked for again, because reading the members can bring up one that parsing
    // didn't. Only without a fault is a missing member looked for.
    const std::string fault = document.fault() ? document.fault()->text : findMissingMember(document.root());
    if (!fault.empty()) { // everything else is the player's still
        engine().log.error(concat("[PlayerPersistenceManager] [", dataPath, "] : ", fault));
        // This time a copy is made and the file stays in place. The profile is used with what
        // could be read, and the next save() would wipe out the rest.
        writeTextFile(aside, text, fileSecurity);
    }
    // Unlike setPlayerData(), this replaces the profile without calling onSetPlayerData.
    held = std::move(loaded);
    signOnActions();
}

bool PlayerPersistenceManager::localDataExist() const { return engine().files.has(dataPath); }

void PlayerPersistenceManager::dropMeta() {
    // Only the rooms start over; the rest of the profile stays. A profile must be held, and the
    // defaults are checked on the emptied rooms.
    held->roomsData = {};
    held->roomsData.checkDefaultValue();
}
