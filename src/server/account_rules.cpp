/*
 * Answers the requests about a player's account: reading it, creating it, storing progress,
 * linking it to Facebook and unlinking it. addAccounts registers the handlers by name, and each
 * finds the account by device id in the world it is given. All but createUser answer
 * USER_NOT_FOUND for an unknown device; uploadUserData and facebookConnection can also report a
 * conflict.
 */
#include "server/rules.h"

#include "core/application_constants.h"
#include "core/config_provider.h"
#include "core/player_data.h"

namespace server {

namespace {

RawJson newPlayer(const Library& library) {
    ConfigProvider configs;
    const auto inventory = library.documents.find(std::string(ConfigNames::INITIAL_INVENTORY_CONFIG));
    // A missing or unreadable inventory isn't an error: configs then stays as it was made, and the
    // player is built from that.
    if (inventory != library.documents.end())
        if (auto readable = readConfig(inventory->second.whole.text)) configs.setConfig(std::move(readable));
    PlayerData player(configs);
    // Set after the constructor, so it replaces whatever number of lives that gave.
    player.livesData.lives = ApplicationConstants::LIVES_TO_STOP_TIMER;
    return {writeJson(player)};
}

struct GetUserData {
    std::string deviceId, appVersion;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("appVersion", appVersion); }
};
// Refers to the account and the settings without copying them, so it is good only while both
// stand.
struct UserData {
    const Account& account;
    const ServerSettings& settings;
    template <class J> void json(J& j) {
        j("userData", account.profile), j("lastDeviceId", account.lastDeviceId), j("facebookId", account.facebookId);
        j("appllicationUpdate", settings.appllicationUpdate), j("rtba", settings.rtba), j("timestamp", account.timestamp);
        j("releaseNotes", settings.releaseNotes);
    }
};
Reply getUserData(World& world, const GetUserData& asked) {
    const Account* const account = world.accounts.of(asked.deviceId);
    if (!account) return StatusCode::USER_NOT_FOUND;
    return UserData{*account, world.settings};
}

struct CreateUser {
    std::string deviceId, fbId;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("fbId", fbId); }
};
Reply createUser(World& world, const CreateUser& asked) {
    // An account that exists is left alone and the answer is still SUCCESS, so a repeated request
    // can't overwrite progress with a new player.
    if (!world.accounts.of(asked.deviceId))
        world.accounts.create(asked.deviceId).store(newPlayer(world.library), asked.deviceId, world.now);
    return StatusCode::SUCCESS;
}

struct UploadUserData {
    std::string deviceId, facebookId;
    // Without userData in the request, an empty record is what gets stored.
    RawJson userData{"{}"};
    int timestamp = 0;
    bool forceUpdate = false;
    template <class J> void json(J& j) {
        j("deviceId", deviceId), j("facebookId", facebookId), j("userData", userData, WholeRecord{});
        j("timestamp", timestamp), j("forceUpdate", forceUpdate);
    }
};
struct StoredUserData {
    const Account& account;
    template <class J> void json(J& j) { j("userData", account.profile), j("timestamp", account.timestamp); }
};
Reply uploadUserData(World& world, const UploadUserData& asked) {
    Accounts& accounts = world.accounts;
    if (!accounts.of(asked.deviceId)) return StatusCode::USER_NOT_FOUND;
    // Comes before the account is looked up for writing, so the upload goes to the account that
    // the device has after the join.
    if (asked.forceUpdate) accounts.joinRefused(asked.deviceId, asked.facebookId);

    // Uploads of one device may overlap and carry the same old time stamp.
    Account& account = *accounts.of(asked.deviceId);
    // Both must differ for a conflict. Say device A stored last, at stamp 500: B with stamp 400 is
    // refused, B with 500 has seen that state and may store, and A may store even with 400.
    // forceUpdate overrides the refusal.
    const bool isOutdated = account.lastDeviceId != asked.deviceId && account.timestamp != asked.timestamp;
    if (isOutdated && !asked.forceUpdate) return StatusCode::ACCOUNTS_CONFLICT;
    account.store(asked.userData, asked.deviceId, world.now);
    return StoredUserData{account};
}

struct FacebookConnection {
    std::string deviceId, facebookId;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("facebookId", facebookId); }
};
struct ConnectedUserData {
    const FacebookConnection& asked;
    const Account& account;
    template <class J> void json(J& j) {
        j("deviceId", asked.deviceId), j("facebookId", asked.facebookId);
        j("userData", account.profile), j("timestamp", account.timestamp);
    }
};
Reply facebookConnection(World& world, const FacebookConnection& asked) {
    const Account* const own = world.accounts.of(asked.deviceId);
    if (!own) return StatusCode::USER_NOT_FOUND;
    const Account& owner = world.accounts.link(asked.deviceId, asked.facebookId);
    // Compares addresses: if link returns another account than the device had before, the answer
    // is a conflict. It still carries that account's data and time stamp, so the client has both
    // sides to choose from.
    return {ConnectedUserData{asked, owner}, &owner == own ? StatusCode::SUCCESS : StatusCode::ACCOUNTS_CONFLICT};
}

Reply facebookDisconnection(World& world, const FromDevice& asked) {
    if (!world.accounts.of(asked.deviceId)) return StatusCode::USER_NOT_FOUND;
    world.accounts.unlink(asked.deviceId);
    return StatusCode::SUCCESS;
}

struct UpdateFirebaseToken {
    std::string deviceId, token;
    template <class J> void json(J& j) { j("deviceId", deviceId), j("token", token); }
};
Reply updateFirebaseToken(World& world, const UpdateFirebaseToken& asked) {
    return world.accounts.of(asked.deviceId) ? StatusCode::SUCCESS : StatusCode::USER_NOT_FOUND;
}

}

// The handlers have internal linkage, so they can be reached only through the names given here. A
// name has to match what clients send, letter for letter.
void Rules::addAccounts() {
    add("getUserData", getUserData);
    add("createUser", createUser);
    add("uploadUserData", uploadUserData);
    add("facebookConnection", facebookConnection);
    add("facebookDisconnection", facebookDisconnection);
    add("updateFirebaseToken", updateFirebaseToken);
}

}
