// The services of a desktop computer. What it lacks (a login, offers, a notification service) behaves there like a working
// service without an account.
#pragma once

#include "services.h"

#include <memory>

std::unique_ptr<Files> desktopFiles(std::string dataFolder, std::string cacheFolder);
std::unique_ptr<Preferences> preferencesIn(Files& files, std::string path);
std::unique_ptr<Http> curlHttp(float patience = 30); // seconds without a single byte after which a connection counts as dead
std::unique_ptr<Reachability> desktopReachability();
Device desktopDevice(Files& files);

class DesktopServices {
public:
    explicit DesktopServices(std::string folder = {}); // for all player data; none: the user's own
    ~DesktopServices();                                // saves the preferences
    Services services();
private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};
