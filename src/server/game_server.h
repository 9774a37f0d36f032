// The game's server, whole and in memory: for tests and for playing online by hand, never for players.
//     GameServer server;
//     machine.http.server = [&](auto& request, auto reply) { server.receive(request, std::move(reply)); };
//     server.answer({.command = "uploadUserData", .times = 1, .http = 500});
#pragma once

#include "server/rules.h"

#include "engine/services.h"

#include <deque>

// Answers a command in another way than the rules do. Without `times` that holds until it is changed; with them it comes
// after those that were set before. With nothing else the rules answer.
struct PlannedAnswer {
    std::string command = {};
    std::optional<int> times = {};

    // With one of these the request changes nothing.
    std::optional<ClientServerAPICodes::StatusCode> status_code = {};
    std::optional<int> http = {};
    std::optional<std::string> body = {};

    std::optional<std::string> type = {}; // "": none
    std::string gzip = {};                // packed or broken
    bool close = false;                   // the reply is lost
    bool hold = false;                    // the reply waits for `release`
    template <class J> void json(J& j) {
        j("command", command), j("times", times), j("status_code", status_code), j("http", http), j("body", body);
        j("type", type), j("gzip", gzip), j("close", close), j("hold", hold);
    }
};

struct ReceivedRequest {
    std::string command;
    RawJson data;
    std::int64_t time = 0;
    template <class J> void json(J& j) { j("command", command), j("data", data), j("time", time); }
};

HttpReply jsonReply(std::string body);
HttpReply textReply(int status, std::string sentence);

class GameServer {
public:
    using Respond = std::function<void(HttpReply)>; // status 0: the connection is closed

    std::function<std::int64_t()> clock; // Unix time
    std::string salt;                    // signs the requests
    server::World world;
    std::vector<ReceivedRequest> requests;
    std::vector<std::string> faults;                // of requests that were not as they have to be
    std::function<void(const std::string&)> report; // hears one line for each request

    GameServer();
    void receive(const HttpRequest& request, Respond respond); // answered once: at once, or when it is released
    void answer(PlannedAnswer planned);
    void release(const std::string& command = {}); // none: everything
    bool put(const std::string& json);             // false: it names nothing that can be put in place
    void pass(int seconds) { passed += seconds; }

private:
    struct Held {
        std::string command;
        HttpReply reply;
        Respond respond;
    };
    HttpReply control(const std::string& command, const std::string& body);
    void moveOn(); // to the clock's time
    // Empty when it is signed and has the right form.
    std::string faultOf(const std::string& path, const HttpRequest& request, RawJson& data) const;
    PlannedAnswer nextAnswer(const std::string& command);
    void tell(const std::string& command, std::string_view outcome) const;

    const server::Rules rules;
    std::map<std::string, std::deque<PlannedAnswer>> plans; // by command
    std::vector<Held> held;
    std::int64_t passed = 0;
};
