// What whoever runs the server decides; tests and people change single ones.
#pragma once

#include "engine/json.h"

#include <map>
#include <string>

namespace server {

struct ServerSettings {
    bool appllicationUpdate = false; // the game is too old
    std::map<std::string, std::string> releaseNotes;
    bool rtba = false;

    int maxMembers = 30, maxLivesToSend = 5, maxQuestProgression = 5;
    int askLivesCooldown = 120, sendLivesCooldown = 120; // seconds, as are the next two
    int questDuration = 900, questPause = 60;

    template <class J> void json(J& j) {
        j("appllicationUpdate", appllicationUpdate), j("releaseNotes", releaseNotes), j("rtba", rtba);
        j("maxMembers", maxMembers), j("maxLivesToSend", maxLivesToSend), j("maxQuestProgression", maxQuestProgression);
        j("askLivesCooldown", askLivesCooldown), j("sendLivesCooldown", sendLivesCooldown);
        j("questDuration", questDuration), j("questPause", questPause);
    }
};

}
