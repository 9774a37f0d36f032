// What devices report of play.
#pragma once

#include "engine/json.h"

#include <map>
#include <set>
#include <string>

namespace server {

struct Tracks {
    std::map<std::string, RawJson> events; // by guid: a batch may come twice
    std::set<std::string> describedDevices;
    std::map<std::string, int> playerIds; // by device
};

}
