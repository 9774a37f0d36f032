// The services of a desktop computer. What it lacks (a login, offers, a notification service) behaves there like a working
// service without an account.
#pragma once

#include "services.h"

#include <memory>

std::unique_ptr<Files> desktopFiles(std::string dataFolder, std::string cacheFolder);
std::unique_ptr<Files> userFiles();                                 // in the folders that the desktop has for them
std::unique_ptr<Preferences> preferencesIn(Files& files, Log& log); // a file of its data folder
std::unique_ptr<Http> curlHttp(float patience = 30); // seconds without a single byte after which a connection counts as dead
std::unique_ptr<Reachability> desktopReachability();
Device desktopDevice(Files& files);

class DesktopServices {
public:
    enum class Network { ON, OFF }; // off: nothing leaves the program, and nothing comes in
    explicit DesktopServices(std::unique_ptr<Files> files, Network network = Network::ON);
    ~DesktopServices(); // saves the preferences
    Services services();
private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};
