// The game's server behind a scripted machine: there is no port and no waiting, and what it holds stays open.
//     ScriptedServices machine;
//     PlayedServer server(machine.http);
//     server.answer({.command = "uploadUserData", .times = 1, .http = 500});
// At its end the test fails for every request that was not as it has to be.
#pragma once

#include "engine/scripted.h"
#include "engine/services.h"
#include "server/game_server.h"

#include <gtest/gtest.h>

struct PlayedServer : GameServer {
    explicit PlayedServer(ScriptedHttp& http) {
        clock = [] { return engine().clock.unixTime(); };
        http.server = [this](const HttpRequest& request, Respond respond) { receive(request, std::move(respond)); };
    }
    ~PlayedServer() {
        for (const std::string& fault : faults) ADD_FAILURE() << fault;
    }
};
