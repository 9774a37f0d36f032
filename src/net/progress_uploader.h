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

// Sends the profile that is played with, as it is now. What the server says it has stored is what was confirmed.
class ProgressUploader : public Tracked {
public:
    static constexpr const char* CONFLICT = "conflict"; // the server holds progress that another device made

    ProgressUploader(IPlayerPersistenceManager& playerPersistence, IPlayerPersistenceManager& synchronizedPlayerPersistence,
                     ITimestampHolder& playerDataTimestampHolder);
    // Ends in one of the two, perhaps before this returns.
    void startUploading(bool forceUpload, std::function<void()> onUploadCompleted,
                        std::function<void(const std::string& error)> onUploadError);

private:
    std::optional<std::string> store(const UploadUserDataCommand::Response& response); // or why it can't be

    IPlayerPersistenceManager &playerPersistence, &synchronizedPlayerPersistence;
    ITimestampHolder& playerDataTimestampHolder;
};
