// One profile in memory and in a file of the player's data. What the file held before is never lost: a new text replaces it
// as a whole, and one that can't be read is kept beside it.
#pragma once

#include "core/app_services.h"
#include "core/player_data.h"
#include "core/profile_services.h"

class PlayerPersistenceManager : public IPlayerPersistenceManager, public Tracked {
public:
    PlayerPersistenceManager(std::string_view filename, const IFileEncryption& fileSecurity,
                             const IConfigProvider& configProvider);
    PlayerData* player() const override { return held.get(); }
    void setPlayerData(std::unique_ptr<PlayerData> data) override;
    void setInitialData() override;
    void save() override;
    void saveWhatChangedHands(); // in every frame: nothing that was won or bought is lost with the program
    void load() override;
    bool localDataExist() const override;
    void dropMeta() override;

private:
    void signOnActions();

    const std::string dataPath;
    const IFileEncryption& fileSecurity;
    const IConfigProvider& configProvider;
    std::unique_ptr<PlayerData> held;
    std::vector<int> knownBelongings;
};
