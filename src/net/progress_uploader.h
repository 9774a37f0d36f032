#pragma once

#include "core/app_services.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "net/server_command.h"

// A profile as the server keeps it
struct StoredProgress {
    std::shared_ptr<PlayerData> userData;
    int timestamp = 0;
    template <class J> void json(J& j) { j("userData", userData), j("timestamp", timestamp); }
    void wasRead(const JsonValue& from); // half a profile counts as none: it would read as a new game
};

struct UploadUserDataCommand {
    static constexpr std::string_view name = "uploadUserData";
    using Response = ServerResponse<StoredProgress>;

    std::string deviceId, facebookId;
    RawJson userData;
    int timestamp = 0; // the last one that came from the server
    bool forceUpdate = false;
    template <class J> void json(J& j) {
        j("deviceId", deviceId), j("facebookId", facebookId), j("userData", userData);
        j("timestamp", timestamp), j("forceUpdate", forceUpdate);
    }
};

// Sends the profile that is played with, one upload at a time: an older game can't overtake a newer one. What the server says it
// has stored is what was confirmed.
class ProgressUploader : public Tracked {
public:
    static constexpr const char* CONFLICT = "conflict"; // the server holds progress that another device made

    ProgressUploader(IPlayerPersistenceManager& playerPersistence, IPlayerPersistenceManager& synchronizedPlayerPersistence,
                     ITimestampHolder& playerDataTimestampHolder);
    bool isRefused = false; // the last upload didn't arrive, or the server wants to know more first
    // The social account that the server knows, or for which the player has chosen a game. No upload names another one: a forced
    // one would take the place of the game that is kept there.
    std::string linkedId;
    // Ends in one of the two, perhaps before this returns. Whoever asks during an upload shares the next one.
    void startUploading(bool forceUpload, std::function<void()> onUploadCompleted,
                        std::function<void(const std::string& error)> onUploadError);
    void confirm(const StoredProgress& stored); // the server has it, and this device knows

private:
    struct Waiting {
        bool isForced;
        std::function<void()> completed;
        std::function<void(const std::string& error)> failed;
    };
    void uploadForAll();
    void end(const std::vector<Waiting>& served, const std::optional<std::string>& error);
    std::optional<std::string> store(const UploadUserDataCommand::Response& response); // or why it can't be

    IPlayerPersistenceManager &playerPersistence, &synchronizedPlayerPersistence;
    ITimestampHolder& playerDataTimestampHolder;
    std::vector<Waiting> waiting;
    bool isUploading = false;
};
