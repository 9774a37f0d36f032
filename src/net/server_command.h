// A command to the game server with its reply, as records:
//     struct FindGroupsCommand {
//         static constexpr std::string_view name = "findGroups";
//         struct Data { std::vector<Group> groups; ... };
//         using Response = ServerResponse<Data>; // ServerResponse<> where the reply is its status alone
//         static constexpr std::size_t replyLimit = 8 << 20; // only where a megabyte is too little
//         std::string groupName;
//         template <class J> void json(J& j) { j("groupName", groupName); }
//     };
//     sendCommand(FindGroupsCommand{name}, *this, [this](FindGroupsCommand::Response& reply) { ... },
//                 [this](const std::string& error) { ... });
#pragma once

#include "core/server_services.h"
#include "core/session.h"
#include "core/status_code.h"
#include "engine/json.h"
#include "engine/text.h"

#include <concepts>
#include <map>
#include <optional>

using ClientServerAPICodes::StatusCode;
std::string describe(StatusCode status); // "status 6 (SERVICE_UNAVAILABLE)"

template <class Data = void> struct ServerResponse {
    StatusCode status_code = StatusCode::SUCCESS;
    std::optional<Data> data; // there whenever the status is SUCCESS
    template <class J> void json(J& j) { j("status_code", status_code), j("data", data); }
};
template <> struct ServerResponse<void> {
    StatusCode status_code = StatusCode::SUCCESS;
    template <class J> void json(J& j) { j("status_code", status_code); }
};

class ResponseHandler : public IResponseHandler {
public:
    void registerHandler(std::string_view commandName, Handler handler) override;
    void registerErrorHandler(std::string_view commandName, Handler handler) override;
    void handleResponse(std::string_view commandName, const std::string& response) override;
    void handleError(std::string_view commandName, const std::string& error) override;

private:
    using Handlers = std::map<std::string, Handler, std::less<>>;
    Handlers handlers, errorHandlers;
};

// Why a reply can't be used: it is no JSON, something else than this record, or a success without its data.
template <class Response> std::optional<std::string> readResponse(const std::string& text, Response& into) {
    const JsonDocument document(text);
    if (!document.fault()) document.root().read(into);
    if constexpr (requires { into.data; }) // which only a success must have
        if (document.fault() && into.status_code != StatusCode::SUCCESS) return into.data.reset(), std::nullopt;
    if (document.fault()) return concat("unreadable reply: ", document.fault()->text);
    if (document.root().kind() != JsonKind::RECORD) return "unreadable reply: it is no record";
    if constexpr (requires { into.data; })
        if (into.status_code == StatusCode::SUCCESS && !into.data) return "the reply has no data";
    return std::nullopt;
}

// Ends in exactly one call, or in none once the owner is gone. `replied` hears every status. `failed` hears why there is no
// usable reply; without a connection it is called before this returns, so set your own state first.
template <class Command, class Owner>
void sendCommand(const Command& command, Owner& owner, std::invocable<typename Command::Response&> auto replied,
                 std::invocable<const std::string&> auto failed) {
    const Life life = lifeOf(owner);
    const auto handler = std::make_shared<ResponseHandler>();
    handler->registerHandler(command.name, [=](const std::string& text) mutable {
        if (!isAlive(life)) return;
        typename Command::Response response;
        const std::optional<std::string> fault = readResponse(text, response);
        fault ? failed(*fault) : replied(response);
    });
    handler->registerErrorHandler(command.name, [=](const std::string& error) mutable {
        if (isAlive(life)) failed(error);
    });
    ServerCommand sent{std::string(command.name), writeJson(command)};
    if constexpr (requires { Command::replyLimit; }) sent.replyLimit = Command::replyLimit;
    service<ICommandSender>().sendCommand(sent, handler);
}
