// The services of a desktop computer. What it lacks (a login, offers, a notification service) behaves there like a working
// service without an account.
#pragma once

#include "services.h"

#include <memory>

// retry: seconds after which a full disk is tried again
std::unique_ptr<Files> desktopFiles(std::string dataFolder, std::string cacheFolder, float retry = 5);
std::unique_ptr<Files> userFiles(); // in the folders that the desktop has for them
// Until the program ends: two games at once would undo each other's progress. Waits a little for one that was just closed.
bool claimFolder(const std::string& dataFolder);
std::unique_ptr<Preferences> preferencesIn(Files& files, Log& log); // a file of its data folder
std::unique_ptr<Http> curlHttp(float patience = 10); // seconds without a single byte after which a connection counts as dead
// For stepped runs, which don't go by real time: a reply is there in the frame after its request. What takes longer than so
// many seconds is held on purpose and comes when it comes.
std::unique_ptr<Http> waitingHttp(std::unique_ptr<Http> http, float longest = 2);
std::unique_ptr<Reachability> desktopReachability();
Device desktopDevice(Files& files);
std::string identifierFor(const std::string& dataFolder); // as if each folder were a device of its own; emptied, it is the same

class DesktopServices {
public:
    enum class Network { ON, STEPPED, OFF }; // off: nothing leaves the program, and nothing comes in
    // The account is who logs in at a made-up social service; without one there is no such service.
    explicit DesktopServices(std::unique_ptr<Files> files, Network network = Network::ON, std::string socialAccount = {});
    ~DesktopServices(); // saves the preferences
    Services services();
private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};
