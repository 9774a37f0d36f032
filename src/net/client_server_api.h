// The player's account on the game server.
#pragma once

#include "engine/object.h"
#include "net/auth_flow.h"

struct FacebookConnectionCommand {
    static constexpr std::string_view name = "facebookConnection";
    struct Data : StoredProgress {
        std::string deviceId, facebookId;
        template <class J> void json(J& j) { j("deviceId", deviceId), j("facebookId", facebookId), StoredProgress::json(j); }
    };
    using Response = ServerResponse<Data>;

    std::string deviceId, facebookId;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("facebookId", facebookId); }
};
struct FacebookDisconnectionCommand {
    static constexpr std::string_view name = "facebookDisconnection";
    using Response = ServerResponse<>;

    std::string deviceId;
    template <class J> void json(J& j) { j("deviceId", deviceId); }
};

class ClientServerAPI : public Component, public IClientServerAPI {
public:
    void startAuth() override;
    bool needsSignIn() const override;
    void signInFromLobby(ILobby& lobby) override;
    void sendFacebookConnectionCommand(std::function<void()> onConnect) override; // called when the server has linked the two
    void sendFacebookDisconnectionCommand() override;
    void startUploadDataFlow(bool forceUpdate) override;

protected:
    void created() override;
    void destroyed() override;

private:
    Routine authenticate();
    bool isGameSettled() const { return authFlow->isSettled() && !progressUploader->isRefused; }
    void onCompleteAuth(const std::string& info);
    void onSendFacebookConnection(const FacebookConnectionCommand::Response& response, const std::function<void()>& onConnect);

    std::unique_ptr<ITimestampHolder> playerDataTimestampHolder;           // the server's stamp on the profile it has
    std::unique_ptr<IPlayerPersistenceManager> lastSynchronizedPlayerData; // as the server confirmed it
    std::unique_ptr<ProgressUploader> progressUploader;
    std::unique_ptr<AuthFlow> authFlow;
    bool isLinking = false; // the server hasn't answered yet
    bool hasChosen = false; // the player, between the account's game as it was confirmed last and the device's
};
