// Signs the device in, and settles whose progress goes on: the device's, the server's, or the one the player chooses.
#pragma once

#include "net/progress_uploader.h"

struct GetUserDataCommand {
    static constexpr std::string_view name = "getUserData";
    struct Data : StoredProgress {
        std::string lastDeviceId, facebookId;
        bool appllicationUpdate = false; // this version of the game is too old
        bool rtba = false;
        std::vector<std::pair<std::string, std::string>> releaseNotes; // "major.minor.patch" and what is new
        template <class J> void json(J& j) {
            StoredProgress::json(j), j("lastDeviceId", lastDeviceId), j("facebookId", facebookId);
            j("appllicationUpdate", appllicationUpdate), j("rtba", rtba), j("releaseNotes", releaseNotes);
        }
    };
    using Response = ServerResponse<Data>;

    std::string deviceId, appVersion;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("appVersion", appVersion); }
};
struct CreateUserCommand {
    static constexpr std::string_view name = "createUser";
    using Response = ServerResponse<>;

    std::string deviceId, fbId = {};
    template <class J> void json(J& j) { j("deviceId", deviceId), j("fbId", fbId); }
};

class AuthFlow : public Tracked {
public:
    AuthFlow(IPlayerPersistenceManager& playerPersistence, IPlayerPersistenceManager& synchronizedPlayerData,
             ITimestampHolder& playerDataTimestampHolder, ProgressUploader& progressUploader);
    Event<void(const std::string& info)> onAuthCompleted; // exactly once for each start, whatever happens
    void startAuth();
    void startAgain(ILobby& lobby); // while the game runs
    // Before that an upload could take the place of a game which nobody has seen on this device yet.
    bool isSettled() const { return isDecided; }
    // Between the device's game and this one of the server, which is then told. False: the scene can't ask.
    bool letPlayerChoose(const StoredProgress& remote, std::function<void()> chosen);

private:
    enum class Choice { DEVICE, SERVER, PLAYERS, NONE }; // none: neither has anything that the other must get

    void replaceLostData();
    void askServer(std::optional<int> chosen = {}); // the stamp of the game that the player has just decided about
    void onGetUserData(const GetUserDataCommand::Response& response);
    void decide(const GetUserDataCommand::Response& response);
    void onAccountFound(const GetUserDataCommand::Data& data);
    bool hasJustBegun() const; // the game on this device
    Choice whoseGameGoesOn(const GetUserDataCommand::Data& data) const;
    void goOnWith(const PlayerData& remote);
    void createUser();
    void resetUser();
    void upload(bool isForced, std::string info);
    void end(const std::string& info);

    IPlayerPersistenceManager &playerPersistence, &synchronizedPlayerData; // played with; last confirmed by the server
    ITimestampHolder& playerDataTimestampHolder;
    ProgressUploader& progressUploader;
    const std::string deviceId;
    bool hadLocalData = false; // when the sign-in began
    bool isDecided = false;    // whose progress goes on
    Ref<ILobby> waitingLobby;  // for a sign-in while the game runs
};
