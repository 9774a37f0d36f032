// How tests and people steer the server.
#include "server/game_server.h"

using namespace server;

namespace {

struct Delay {
    int add = 0;
    template <class J> void json(J& j) { j("add", add); }
};

struct PutInPlace {
    std::string device;
    std::optional<RawJson> profile, message, group, document, settings;
    std::optional<std::string> lastDeviceId; // as if that device had uploaded the profile
    std::optional<StoredLevel> level;
    std::string offer;
    bool available = false;
    int expirationTime = 0;
    template <class J> void json(J& j) {
        j("device", device), j("profile", profile), j("lastDeviceId", lastDeviceId);
        j("message", message), j("group", group), j("document", document), j("level", level);
        j("offer", offer), j("available", available), j("expirationTime", expirationTime);
        j("settings", settings);
    }
};

struct PutGroup {
    Group group;
    std::vector<std::string> members;
    template <class J> void json(J& j) {
        j("groupName", group.groupName), j("description", group.description), j("icon", group.icon);
        j("isOpen", group.isOpen), j("minLevel", group.minLevel), j("members", members); // devices, the owner first
        j("questProgression", group.questProgression);
    }
};
bool putGroup(World& world, const std::string& text) {
    PutGroup put;
    if (readJson(text, put) || put.members.empty()) return false;
    put.group.adminDeviceId = put.members.front(), put.group.questBegan = world.now;
    for (const std::string& device : put.members) put.group.members.push_back({device});
    world.groups.create(std::move(put.group));
    return true;
}

}

bool GameServer::put(const std::string& json) {
    PutInPlace what;
    if (readJson(json, what)) return false;
    moveOn();
    if (what.profile && !what.device.empty()) {
        Account* const there = world.accounts.of(what.device);
        Account& account = there ? *there : world.accounts.create(what.device);
        const std::string before = there ? there->lastDeviceId : what.device;
        account.store(*what.profile, what.lastDeviceId.value_or(before), world.now);
        return true;
    }
    if (what.message && !what.device.empty()) {
        InboxMessage message;
        if (readJson(what.message->text, message)) return false;
        world.inboxes.send(what.device, std::move(message), world.now);
        return true;
    }
    if (what.group) return putGroup(world, what.group->text);
    if (what.document) return world.library.addDocument(what.document->text);
    if (what.level) return world.library.addLevel(*what.level), true;
    if (!what.offer.empty()) {
        world.library.offers[what.offer] = {what.available, world.now + what.expirationTime};
        return true;
    }
    return what.settings && !readJson(what.settings->text, world.settings);
}

HttpReply GameServer::control(const std::string& command, const std::string& body) {
    if (command == "test/requests") return jsonReply(writeJson(requests));
    if (command == "test/put") return put(body) ? jsonReply("{}") : textReply(400, "There is nothing that can be put in place.");
    PlannedAnswer planned;
    Delay delay;
    if (const auto fault = readJson(body, planned)) return textReply(400, fault->text);
    if (command == "test/answer" && rules.has(planned.command))
        answer(planned);
    else if (command == "test/release")
        release(planned.command);
    else if (command == "test/clock" && !readJson(body, delay))
        pass(delay.add);
    else
        return textReply(404, "There is no such command.");
    return jsonReply("{}");
}
