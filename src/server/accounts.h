// Players' accounts: one profile each, shared by the devices that are linked by a social id.
#pragma once

#include "engine/json.h"

#include <cstdint>
#include <map>
#include <string>

namespace server {

struct Account {
    RawJson profile; // as it was received
    int timestamp = 0;
    std::string lastDeviceId, facebookId;
    void store(RawJson newProfile, const std::string& deviceId, std::int64_t now);
};

class Accounts {
public:
    Account* of(const std::string& deviceId); // none: it has no account
    Account& create(const std::string& deviceId);
    // Returns who has the id now: the device's own account, or the one that had it before and keeps it.
    const Account& link(const std::string& deviceId, const std::string& facebookId);
    // A device that was refused an id may insist: it then joins the account of that id.
    void joinRefused(const std::string& deviceId, const std::string& facebookId);
    void unlink(const std::string& deviceId);

private:
    int ownerOf(const std::string& facebookId) const; // 0: nobody
    std::map<std::string, int> numbers;               // by device
    std::map<int, Account> accounts;
    std::map<std::string, std::string> refusedIds; // by device
    int lastNumber = 0;
};

}
