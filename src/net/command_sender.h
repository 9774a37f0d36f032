// The one channel to the game server: each command is posted in a signed envelope to an address of its own.
#pragma once

#include "core/server_services.h"
#include "engine/ref.h"

struct HttpReply;

namespace ClientServerUtils {
std::string MD5(std::string_view text); // 32 lower-case hexadecimal digits
std::string signature(int time);        // proves a request made at that Unix time to come from the game
}

class CommandSender : public ICommandSender {
public:
    // When the owner is gone, nothing more is heard of its commands.
    CommandSender(std::string serverAddress, Tracked& owner, const IConnectionChecker& connectionChecker);
    void sendCommand(const ServerCommand& command, std::shared_ptr<IResponseHandler> handler) override;

private:
    static void handleReply(const ServerCommand& command, HttpReply reply, IResponseHandler& handler);

    const std::string serverAddress;
    Tracked& owner;
    const IConnectionChecker& connectionChecker;
};
