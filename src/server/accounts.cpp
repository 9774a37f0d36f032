#include "server/accounts.h"

#include <algorithm>

namespace server {

void Account::store(RawJson newProfile, const std::string& deviceId, std::int64_t now) {
    profile = std::move(newProfile);
    lastDeviceId = deviceId;
    timestamp = static_cast<int>(std::max<std::int64_t>(now, std::int64_t{timestamp} + 1));
}

Account* Accounts::of(const std::string& deviceId) {
    const auto number = numbers.find(deviceId);
    return number == numbers.end() ? nullptr : &accounts.at(number->second);
}

Account& Accounts::create(const std::string& deviceId) {
    numbers[deviceId] = ++lastNumber;
    return accounts[lastNumber];
}

const Account& Accounts::link(const std::string& deviceId, const std::string& facebookId) {
    const int own = numbers.at(deviceId), owner = ownerOf(facebookId);
    if (owner && owner != own) {
        refusedIds[deviceId] = facebookId;
        return accounts.at(owner);
    }
    refusedIds.erase(deviceId);
    accounts.at(own).facebookId = facebookId;
    return accounts.at(own);
}

void Accounts::joinRefused(const std::string& deviceId, const std::string& facebookId) {
    const auto refused = refusedIds.find(deviceId);
    if (refused == refusedIds.end() || refused->second != facebookId) return;
    refusedIds.erase(refused);
    const int owner = ownerOf(facebookId);
    if (!owner) return;
    const int left = std::exchange(numbers.at(deviceId), owner);
    if (std::ranges::find(numbers, left, &std::pair<const std::string, int>::second) == numbers.end()) accounts.erase(left);
}

void Accounts::unlink(const std::string& deviceId) {
    refusedIds.erase(deviceId);
    const int number = numbers.at(deviceId);
    if (std::ranges::count(numbers, number, &std::pair<const std::string, int>::second) > 1) {
        const Account shared = accounts.at(number);
        create(deviceId) = shared;
    }
    of(deviceId)->facebookId.clear();
}

int Accounts::ownerOf(const std::string& facebookId) const {
    if (facebookId.empty()) return 0;
    for (const auto& [number, account] : accounts)
        if (account.facebookId == facebookId) return number;
    return 0;
}

}
