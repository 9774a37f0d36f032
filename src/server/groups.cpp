#include "server/groups.h"

#include <algorithm>

namespace server {

Member* Group::find(const std::string& deviceId) {
    const auto member = std::ranges::find(members, deviceId, &Member::deviceId);
    return member == members.end() ? nullptr : &*member;
}

void Group::remove(const std::string& deviceId) {
    std::erase_if(members, [&](const Member& member) { return member.deviceId == deviceId; });
    if (adminDeviceId == deviceId && !members.empty()) adminDeviceId = members.front().deviceId;
}

void Group::moveOn(std::int64_t now, const ServerSettings& settings) {
    for (Member& member : members)
        if (member.livesSent >= settings.maxLivesToSend && member.livesReturnAt <= now) member.livesSent = 0;

    const std::int64_t period = std::max(settings.questDuration + settings.questPause, 1), over = (now - questBegan) / period;
    if (over <= 0) return;
    questId += static_cast<int>(over), questBegan += over * period;
    questProgression = 0;
    for (Member& member : members) member.questProgression = 0;
}

Group& Groups::create(Group group) {
    group.groupId = ++lastId;
    return groups[lastId] = std::move(group);
}

Group* Groups::find(int groupId) {
    const auto group = groups.find(groupId);
    return group == groups.end() ? nullptr : &group->second;
}

Group* Groups::of(const std::string& deviceId) {
    for (auto& [id, group] : groups)
        if (group.find(deviceId)) return &group;
    return nullptr;
}

void Groups::leave(Group& group, const std::string& deviceId) {
    group.remove(deviceId);
    if (group.members.empty()) groups.erase(group.groupId);
}

void Groups::moveOn(std::int64_t now, const ServerSettings& settings) {
    for (auto& [id, group] : groups) group.moveOn(now, settings);
}

void Inboxes::send(const std::string& deviceId, InboxMessage message, std::int64_t now) {
    if (message.id.empty()) message.id = std::to_string(++lastId);
    lastTimestamp = static_cast<int>(std::max<std::int64_t>(now, std::int64_t{lastTimestamp} + 1));
    message.timestamp = lastTimestamp;
    if (!message.sourceTimestamp) message.sourceTimestamp = lastTimestamp;
    messages[deviceId].push_back(std::move(message));
}

}
