#include "server/game_server.h"

#include "core/build_settings.h"
#include "core/time_utils.h"
#include "engine/binary.h"
#include "engine/text.h"

#include <ctime>

using namespace server;

namespace {

struct Envelope {
    RawJson data{"{}"};
    std::string s;
    int t = 0;
    template <class J> void json(J& j) { j("data", data, WholeRecord{}), j("s", s), j("t", t); }
};

std::string pathOf(std::string_view address) { // getLevels, of http://127.0.0.1:8080/getLevels
    const std::size_t host = address.find("://"), path = address.find('/', host == address.npos ? 0 : host + 3);
    return std::string(path == address.npos ? "" : address.substr(path + 1));
}

HttpReply replyAs(const PlannedAnswer& planned, std::string body) {
    if (planned.http) return textReply(*planned.http, "This was asked for.");
    if (planned.status_code) {
        Reply reply(StatusCode::SUCCESS);
        readJson(body, reply);
        reply.status_code = *planned.status_code;
        body = writeJson(reply);
    }
    HttpReply reply = jsonReply(planned.body.value_or(std::move(body)));
    if (planned.type) reply.contentType = planned.type->empty() ? std::nullopt : planned.type;
    if (!planned.gzip.empty()) {
        reply.body = gzip(reply.body), reply.contentType = "application/gzip";
        if (planned.gzip == "broken") reply.body.resize(reply.body.size() / 2);
    }
    if (planned.close) return {0, "the server closed the connection", {}, {}};
    return reply;
}

std::string outcomeOf(const HttpReply& reply) {
    if (!reply.status) return "connection closed";
    const JsonDocument document(reply.body);
    const auto status = document.root().find("status_code");
    return status ? std::string(status->text()) : concat("HTTP ", reply.status);
}

}

HttpReply jsonReply(std::string body) { return {200, {}, std::move(body), "application/json"}; }
HttpReply textReply(int status, std::string sentence) { return {status, {}, std::move(sentence) + '\n', "text/plain"}; }

GameServer::GameServer() : clock([] { return std::time(nullptr); }), salt(Env::SIGN_SALT) {}

void GameServer::receive(const HttpRequest& request, Respond respond) {
    moveOn();
    const std::string path = pathOf(request.address);
    if (path.starts_with("test/")) return respond(control(path, request.body));
    if (!rules.has(path)) {
        faults.push_back("there is no command " + path);
        tell(path, "HTTP 404");
        return respond(textReply(404, "There is no such command."));
    }

    RawJson data{"{}"};
    std::string fault = faultOf(path, request, data);
    requests.push_back({path, data, world.now});
    World after = world;
    const auto body = fault.empty() ? rules.answer(path, after, data.text) : std::nullopt;
    if (fault.empty() && !body) fault = "its data must have the form " + rules.formOf(path);
    if (!fault.empty()) {
        faults.push_back(concat(path, ": ", fault, ", not ", request.body));
        tell(path, "HTTP 400, " + fault);
        return respond(textReply(400, fault));
    }

    const PlannedAnswer planned = nextAnswer(path);
    if (!planned.http && !planned.body && !planned.status_code) world = std::move(after);
    HttpReply reply = replyAs(planned, *body);
    tell(path, planned.hold ? "held" : outcomeOf(reply));
    if (!planned.hold) return respond(std::move(reply));
    held.push_back({path, std::move(reply), std::move(respond)});
}

void GameServer::moveOn() {
    world.now = clock() + passed;
    world.groups.moveOn(world.now, world.settings);
}

std::string GameServer::faultOf(const std::string& path, const HttpRequest& request, RawJson& data) const {
    if (path == "json") return request.method == "GET" ? "" : "it must be a GET";
    if (request.method != "POST") return "it must be a POST";
    if (request.contentType != "application/json") return "its Content-Type must be application/json";
    Envelope envelope;
    if (const auto fault = readJson(request.body, envelope)) return fault->text;
    if (path == "uploadEvents") // its members stand beside the signature
        data.text = request.body;
    else if (writeJson(envelope) == request.body)
        data = envelope.data;
    else
        return R"(it must have the form {"data":{},"s":"","t":0})";
    return envelope.s == hex(md5(std::to_string(envelope.t) + salt)) ? "" : "its signature is wrong";
}

PlannedAnswer GameServer::nextAnswer(const std::string& command) {
    auto& plan = plans[command];
    if (plan.empty()) return {};
    PlannedAnswer& next = plan.front();
    const PlannedAnswer answer = next;
    if (next.times && --*next.times <= 0) plan.pop_front();
    return answer;
}

void GameServer::tell(const std::string& command, std::string_view outcome) const {
    constexpr int DAY = 24 * 60 * 60;
    if (report) report(concat(TimeUtils::formatHHMMSS(static_cast<int>(world.now % DAY)), ' ', command, ' ', outcome));
}

void GameServer::answer(PlannedAnswer planned) {
    auto& plan = plans[planned.command];
    if (!planned.times || (!plan.empty() && !plan.back().times)) plan.clear();
    if (planned.times.value_or(1) > 0) plan.push_back(std::move(planned));
}

void GameServer::release(const std::string& command) {
    std::vector<Held> released;
    for (auto one = held.begin(); one != held.end();) {
        const bool isMeant = command.empty() || one->command == command;
        if (isMeant) released.push_back(std::move(*one));
        one = isMeant ? held.erase(one) : one + 1;
    }
    for (Held& one : released) one.respond(std::move(one.reply));
}
