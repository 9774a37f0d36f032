#include "net/auth_flow.h"
#include "engine/services.h"
#include "net/player_data_comparer.h"

#include <algorithm>
#include <array>

namespace {

constexpr const char *AUTH_COMPLETED = "Auth Completed", *CONFLICT_RESOLVED = "Conflict resolved";

// Orders "1.10.0" behind "1.2.0"; what is no version comes before all of them.
std::array<std::int64_t, 3> versionNumbers(std::string_view version) {
    std::array<std::int64_t, 3> numbers{};
    for (std::int64_t& number : numbers) {
        const std::size_t end = std::min(version.find('.'), version.size());
        if (!JsonValue::number(version.substr(0, end), number)) return {-1};
        version.remove_prefix(std::min(end + 1, version.size()));
    }
    return numbers;
}

std::string newestFirst(const std::vector<std::pair<std::string, std::string>>& releaseNotes) {
    std::multimap<std::array<std::int64_t, 3>, std::string_view, std::greater<>> byVersion; // equal ones stay in order
    for (const auto& [version, note] : releaseNotes) byVersion.emplace(versionNumbers(version), note);
    std::string text;
    for (const auto& [numbers, note] : byVersion) text.append(note) += '\n';
    return text;
}

}

AuthFlow::AuthFlow(IPlayerPersistenceManager& playerPersistence, IPlayerPersistenceManager& synchronizedPlayerData,
                   ITimestampHolder& playerDataTimestampHolder, ProgressUploader& progressUploader)
    : playerPersistence(playerPersistence),
      synchronizedPlayerData(synchronizedPlayerData),
      playerDataTimestampHolder(playerDataTimestampHolder),
      progressUploader(progressUploader),
      deviceId(service<IDeviceIdentifierProvider>().getDeviceId()) {}

void AuthFlow::startAuth() {
    hadLocalData = playerPersistence.localDataExist();
    if (hadLocalData) playerPersistence.load();
    if (!hadLocalData || !playerPersistence.player()) replaceLostData();
    askServer();
}

void AuthFlow::startAgain(ILobby& lobby) {
    if (waitingLobby) return;
    waitingLobby = &lobby;
    hadLocalData = true;
    askServer();
}

void AuthFlow::end(const std::string& info) {
    waitingLobby = nullptr;
    onAuthCompleted(info);
}

void AuthFlow::askServer(std::optional<int> chosen) {
    sendCommand(
        GetUserDataCommand{deviceId, engine().device.appVersion}, waitingLobby ? dynamic_cast<Tracked&>(*waitingLobby) : *this,
        [this, chosen, known = playerDataTimestampHolder.timestamp](const GetUserDataCommand::Response& response) {
            if (playerDataTimestampHolder.timestamp != known) return end("an upload has overtaken the answer");
            const bool isStillThere = chosen && response.data && response.data->timestamp == *chosen;
            isStillThere ? upload(true, CONFLICT_RESOLVED) : onGetUserData(response);
        },
        [this](const std::string& error) { end(error); });
}

// A new game must never take the place of the server's, so what the server confirmed last goes on.
void AuthFlow::replaceLostData() {
    const PlayerData* confirmed = synchronizedPlayerData.player();
    hadLocalData = confirmed;
    if (confirmed)
        goOnWith(*confirmed);
    else if (!playerPersistence.player())
        playerPersistence.setInitialData();
}

void AuthFlow::onGetUserData(const GetUserDataCommand::Response& response) {
    if (waitingLobby && !waitingLobby->isFree()) return end("the lobby asks again when it is free");
    if (response.data) {
        progressUploader.linkedId = response.data->facebookId;
        service<IApplicationUpdateChecker>().setUpdate(response.data->appllicationUpdate);
        service<IApplicationUpdateChecker>().setText(newestFirst(response.data->releaseNotes));
        if (response.data->userData) response.data->userData->settings.rtba = response.data->rtba;
    }
    decide(response);
    if (response.data) playerPersistence.player()->settings.rtba = response.data->rtba;
}

void AuthFlow::decide(const GetUserDataCommand::Response& response) {
    const bool hasProfile = response.data && response.data->userData;
    const auto endWithoutProfile = [&] { end(concat("the server sent no profile with ", describe(response.status_code))); };
    switch (response.status_code) {
    case StatusCode::SUCCESS:
        if (hasProfile) return onAccountFound(*response.data);
        return endWithoutProfile();
    case StatusCode::USER_NOT_FOUND: return createUser();
    case StatusCode::DATA_NOT_FOUND: return upload(true, AUTH_COMPLETED);
    case StatusCode::MANDATORY_UPDATE:
        if (!hasProfile) return endWithoutProfile();
        engine().log.info("Remote mandatory player data applied");
        goOnWith(*response.data->userData);
        isDecided = true, progressUploader.isRefused = false;
        return end("Mandatory update applied");
    case StatusCode::RESET_USER: return resetUser();
    default: return end(concat("sign-in refused: ", describe(response.status_code)));
    }
}

void AuthFlow::onAccountFound(const GetUserDataCommand::Data& data) {
    switch (whoseGameGoesOn(data)) {
    case Choice::DEVICE:
        engine().log.info("Local changes found. Initiate upload playerData.");
        playerDataTimestampHolder.timestamp = data.timestamp;
        return upload(data.lastDeviceId != deviceId, AUTH_COMPLETED); // the other device's game has given way already
    case Choice::PLAYERS:
        // Meanwhile the other device may have gone on, so the server is asked once more.
        isDecided = false;
        if (!letPlayerChoose(data, [this, chosen = data.timestamp] { askServer(chosen); })) end(ProgressUploader::CONFLICT);
        return;
    case Choice::SERVER:
        engine().log.info("Remote player data applied");
        goOnWith(*data.userData);
        [[fallthrough]];
    case Choice::NONE:
        isDecided = true;
        progressUploader.confirm(data);
        return end(AUTH_COMPLETED);
    }
}

bool AuthFlow::hasJustBegun() const {
    const PlayerData &local = *playerPersistence.player(), untouched(service<IConfigProvider>());
    const bool hasWonNothing = local.currentLevel == 1 && local.uploadDataTime == 0; // whatever is worth it is uploaded at once
    return hasWonNothing || PlayerDataComparer::compare(&local, &untouched);
}

// The newer one, unless two devices have gone on. None gives way unasked to one that hasn't come as far.
AuthFlow::Choice AuthFlow::whoseGameGoesOn(const GetUserDataCommand::Data& data) const {
    constexpr auto areEqual = PlayerDataComparer::compare;
    const PlayerData &local = *playerPersistence.player(), &remote = *data.userData;
    const PlayerData* const confirmed = synchronizedPlayerData.player();
    if (!hadLocalData) return Choice::SERVER;
    const bool isKnown = data.timestamp == playerDataTimestampHolder.timestamp && areEqual(&remote, confirmed);
    const bool isOneGame = local.uploadDataTime == remote.uploadDataTime && areEqual(&local, &remote);
    if (isOneGame && isKnown) return Choice::NONE;      // what isn't compared, as rooms, can only be newer here
    if (isOneGame && waitingLobby) return Choice::NONE; // which needn't begin anew

    const Choice whenInDoubt = !confirmed && hasJustBegun() ? Choice::SERVER : Choice::PLAYERS;

    // Who has gone on since the server confirmed a game?
    const bool isChanged = !areEqual(&local, confirmed);
    const bool isFromElsewhere = !isKnown && data.lastDeviceId != deviceId;
    // An upload that was given up may have arrived after a newer one.
    const bool isOutdated = confirmed && remote.uploadDataTime < confirmed->uploadDataTime;
    if (isFromElsewhere && (isChanged || isOutdated) && !areEqual(&local, &remote)) return whenInDoubt;

    // Which one came later?
    const bool isOlderHere = !isKnown && local.uploadDataTime < remote.uploadDataTime;
    const bool isTheSame = !isChanged && local.uploadDataTime == remote.uploadDataTime && !waitingLobby;
    const bool isServers = isFromElsewhere || isOlderHere || isTheSame;
    const PlayerData &kept = isServers ? remote : local, &dropped = isServers ? local : remote;
    const bool isBoughtLost = !confirmed && dropped.coins.paidCoins() > kept.coins.paidCoins();
    if (!isKnown && (dropped.currentLevel > kept.currentLevel || isBoughtLost)) return whenInDoubt;
    return isServers ? Choice::SERVER : Choice::DEVICE;
}

bool AuthFlow::letPlayerChoose(const StoredProgress& remote, std::function<void()> chosen) {
    const int shownPaidCoins = playerPersistence.player()->coins.paidCoins();
    const auto onSelected = [this, remote, shownPaidCoins, chosen = std::move(chosen)](bool isRemoteSelected) {
        // A pack may have been paid for meanwhile: nobody gives up what the card didn't show.
        const bool isPackNew = playerPersistence.player()->coins.paidCoins() != shownPaidCoins;
        if (isRemoteSelected && isPackNew && letPlayerChoose(remote, chosen)) return;
        const int newest = std::max(playerPersistence.player()->uploadDataTime, remote.userData->uploadDataTime);
        if (isRemoteSelected) playerPersistence.setPlayerData(remote.userData->createCopy());
        playerPersistence.player()->uploadDataTime = newest; // else the other device would ask again
        playerPersistence.save();
        progressUploader.confirm(remote); // what follows builds on it: nobody is asked again, though the upload be lost
        chosen();
    };
    return GameSession::Instance()->startProgressSelection(*playerPersistence.player(), *remote.userData, onSelected);
}

// Saved at once: a kill would bring back the game that gave way, and the next sign-in could send it over this one.
void AuthFlow::goOnWith(const PlayerData& remote) {
    playerPersistence.setPlayerData(remote.createCopy());
    playerPersistence.save();
}

void AuthFlow::createUser() {
    sendCommand(
        CreateUserCommand{.deviceId = deviceId}, *this,
        [this](const CreateUserCommand::Response& response) {
            if (response.status_code != StatusCode::SUCCESS)
                return end(concat("no account was made: ", describe(response.status_code)));
            upload(true, AUTH_COMPLETED);
        },
        [this](const std::string& error) { end(error); });
}

void AuthFlow::resetUser() {
    if (!hasJustBegun()) { // otherwise the server only hasn't heard of it yet
        playerPersistence.setInitialData();
        playerPersistence.save();
        GameSession::Instance()->resetTrackingData();
    }
    upload(true, AUTH_COMPLETED);
}

void AuthFlow::upload(bool isForced, std::string info) {
    isDecided = true;
    progressUploader.startUploading(
        isForced, [this, info = std::move(info)] { end(info); }, [this](const std::string& error) { end(error); });
}
