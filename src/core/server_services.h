// The services that talk to servers.
#pragma once

#include "engine/event.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

// A record named by its command. Send one with sendCommand of net/server_command.h, which reads the reply too.
struct ServerCommand {
    std::string name, data;
    std::size_t replyLimit = 1 << 20; // bytes, packed and unpacked
};

// Takes the answers to the commands it is handed along with; the first handler of a name stays.
class IResponseHandler {
public:
    using Handler = std::function<void(const std::string&)>;
    virtual ~IResponseHandler() = default;
    virtual void registerHandler(std::string_view commandName, Handler handler) = 0;
    virtual void registerErrorHandler(std::string_view commandName, Handler handler) = 0;
    virtual void handleResponse(std::string_view commandName, const std::string& response) = 0;
    virtual void handleError(std::string_view commandName, const std::string& error) = 0;
};
class ICommandSender {
public:
    virtual ~ICommandSender() = default;
    // Ends in exactly one call of the handler: without a connection before this returns.
    virtual void sendCommand(const ServerCommand& command, std::shared_ptr<IResponseHandler> handler) = 0;
};

class IConnectionChecker {
public:
    virtual ~IConnectionChecker() = default;
    bool hasConnection = false; // the latest answer
    Event<void(bool hasConnection)> onConnectionStatusChanged;

    // Hears the answer at once, unless a test is going on: then its outcome, if it is the first one or another than before.
    template <class T, class F> void attachOnConnectionChanged(T* owner, F listener) {
        onConnectionStatusChanged.add(owner, listener);
        if (!isTestPassed) return;
        if constexpr (std::is_member_function_pointer_v<F>)
            (owner->*listener)(hasConnection);
        else
            listener(hasConnection);
    }

protected:
    bool isTestPassed = false; // and the next one hasn't begun
};

class ILobby {
public:
    virtual ~ILobby() = default;
    virtual bool isFree() const = 0; // nothing has the player's attention: no popup, no gift, no level that begins
};

class IClientServerAPI {
public:
    virtual ~IClientServerAPI() = default;
    Event<void()> onUserDataUploaded;
    Event<void(std::string error)> onUserDataUploadError;
    Event<void(std::string info)> onAuthComplete; // with success or without
    bool isAuthProcessComplete = false;           // true only after every listener of onAuthComplete has returned
    virtual void startAuth() = 0;                 // never completes inside the call
    // What the start or an upload couldn't settle. Another game may be taken over, so an answer counts only in a free lobby.
    virtual bool needsSignIn() const = 0;
    virtual void signInFromLobby(ILobby& lobby) = 0;
    virtual void sendFacebookConnectionCommand(std::function<void()> onConnect) = 0;
    virtual void sendFacebookDisconnectionCommand() = 0;
    virtual void startUploadDataFlow(bool forceUpdate) = 0;
};

class IApplicationUpdateChecker {
public:
    virtual ~IApplicationUpdateChecker() = default;
    virtual void setUpdate(bool newVersionAvailable) = 0;
    virtual void setText(std::string text) = 0;
    virtual const std::string& getText() const = 0;
    virtual bool needToUpdate() const = 0;
};

class IFacebookManager {
public:
    virtual ~IFacebookManager() = default;
    virtual void init(std::function<void()> initCallback) = 0; // called also when the login service can't start
    virtual bool isLoggedIn() const = 0;
    virtual void login(std::function<void()> callback) = 0;
    virtual void logout() = 0;
    virtual std::string getFacebookAppScopedUserID() const = 0; // empty while logged out
    virtual void getFacebookUserName(std::function<void(const std::map<std::string, std::string>&)> callback) = 0;
};

class IQuestUpdateSender { // of the player's group
public:
    virtual ~IQuestUpdateSender() = default;
    virtual void setCurrentQuestInfo(int groupId, int questId) = 0; // 0: none
    virtual void updateQuest(int progression) = 0;                  // in levels won
};

class IGameOfWhalesManager { // special offers are made from what it hears
public:
    virtual ~IGameOfWhalesManager() = default;
    virtual void convertingEvent(const std::map<std::string, std::int64_t>& parameters, std::string_view place) = 0;
    virtual void profileEvent(const std::map<std::string, std::int64_t>& parameters) = 0;
};
