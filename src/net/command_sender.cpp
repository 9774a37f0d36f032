/*
 * Wraps a command's JSON in a signed, time-stamped envelope, posts it, and turns the outcome into
 * a call of handleResponse with plain text or of handleError with a reason. sendCommand does the
 * sending, and handleReply sorts the answer once the engine has it. ResponseHandler offers the
 * same two calls as a lookup by command name, so its functions have to be registered before the
 * reply comes.
 */
#include "net/command_sender.h"
#include "core/build_settings.h"
#include "core/time_utils.h"
#include "engine/binary.h"
#include "engine/json.h"
#include "engine/names.h"
#include "engine/services.h"
#include "engine/text.h"
#include "net/server_command.h"

namespace {

// Codes below this, redirects included, go on to the checks of the reply's content.
constexpr int FIRST_HTTP_ERROR = 400;

struct CommandRequest {
    RawJson data;
    std::string s; // signature
    int t = 0;     // Unix time
    template <class J> void json(J& j) { j("data", data), j("s", s), j("t", t); }
};

}

// A code without a name still gives a readable text: 7 would become "status 7 (unknown)".
std::string describe(StatusCode status) {
    const std::string_view name = nameOf(status);
    return concat("status ", static_cast<int>(status), " (", name.empty() ? "unknown" : name, ")");
}

std::string ClientServerUtils::MD5(std::string_view text) { return hex(md5(text)); }
// Hashes the decimal digits of the time followed directly by the salt, so the time must travel
// with the request for the other side to repeat the sum.
std::string ClientServerUtils::signature(int time) { return MD5(concat(time, Env::SIGN_SALT)); }

void ResponseHandler::registerHandler(std::string_view commandName, Handler handler) {
    // try_emplace leaves an existing entry alone: the first handler stays in force and the second
    // is dropped with a log line.
    if (!handlers.try_emplace(std::string(commandName), std::move(handler)).second)
        engine().log.error(concat("[ResponceHandler] handler for command [", commandName, "] has already registered"));
}
void ResponseHandler::registerErrorHandler(std::string_view commandName, Handler handler) {
    if (!errorHandlers.try_emplace(std::string(commandName), std::move(handler)).second)
        engine().log.error(concat("[ResponceHandler] error handler for command [", commandName, "] has already registered"));
}
void ResponseHandler::handleResponse(std::string_view commandName, const std::string& response) {
    const auto handler = handlers.find(commandName);
    if (handler == handlers.end()) return engine().log.error(concat("[ResponceHandler] Unknown command name : ", commandName));
    handler->second(response);
}
void ResponseHandler::handleError(std::string_view commandName, const std::string& error) {
    // An error handler is optional, so a missing one isn't logged, unlike a missing response
    // handler.
    if (const auto handler = errorHandlers.find(commandName); handler != errorHandlers.end()) handler->second(error);
}

CommandSender::CommandSender(std::string serverAddress, Tracked& owner, const IConnectionChecker& connectionChecker)
    : serverAddress(std::move(serverAddress)), owner(owner), connectionChecker(connectionChecker) {}

void CommandSender::sendCommand(const ServerCommand& command, std::shared_ptr<IResponseHandler> handler) {
    const float patience = GameSession::Instance()->getPatience();
    // The handler is called before sendCommand returns here, so callers must have their own state
    // ready beforehand.
    if (!connectionChecker.hasConnection || patience <= 0) return handler->handleError(command.name, "No internet connection");

    // Read once, because the same number is signed and sent as t. Two readings could fall in
    // different seconds and the signature wouldn't match.
    const int now = TimeUtils::getUnixTimestamp();
    HttpRequest request{.address = concat(serverAddress, "/", command.name),
                        .body = writeJson(CommandRequest{{command.data}, ClientServerUtils::signature(now), now}),
                        .timeLimit = patience,
                        .sizeLimit = command.replyLimit};
    engine().log.info(concat("Send command [", command.name, "] : ", request.body));
    // The reply comes after this call has ended, so the lambda keeps its own copy of the command
    // and a share in the handler.
    engine().http.send(owner, std::move(request), [command, handler = std::move(handler)](HttpReply reply) {
        handleReply(command, std::move(reply), *handler);
    });
}

void CommandSender::handleReply(const ServerCommand& command, HttpReply reply, IResponseHandler& handler) {
    // Status 0 counts as a failure although it is below the limit. A 404 without an error text is
    // reported as "HTTP status 404".
    if (reply.status == 0 || reply.status >= FIRST_HTTP_ERROR) {
        const std::string error = reply.error.empty() ? concat("HTTP status ", reply.status) : reply.error;
        engine().log.info(
            concat("Command [", command.name, "] completed with error : ", error, " and error code: ", reply.status));
        return handler.handleError(command.name, error);
    }
    if (!reply.contentType) return handler.handleError(command.name, "no responce header");

    // Searched for rather than compared, since a content type may carry parameters after the name.
    if (reply.contentType->find("application/gzip") != std::string::npos) {
        // The limit is applied again to the unpacked text, because a small packed body can grow
        // far beyond it.
        auto unpacked = gunzip(reply.body, command.replyLimit);
        if (!unpacked) return handler.handleError(command.name, "unreadable reply: its packed body is damaged or too long");
        reply.body = *std::move(unpacked);
    }
    engine().log.info(concat("Response for command [", command.name, "] : ", reply.body));
    handler.handleResponse(command.name, reply.body);
}
