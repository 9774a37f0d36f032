#include "net/auth_flow.h"
#include "engine/services.h"
#include "net/player_data_comparer.h"

#include <algorithm>

namespace {

constexpr const char* AUTH_COMPLETED = "Auth Completed";

// Orders "1.10.0" behind "1.2.0"; what is no version comes before all of them.
std::int64_t versionNumber(std::string_view version) {
    std::int64_t number = 0;
    for (const std::int64_t worth : {1'000'000, 1'000, 1}) {
        const std::size_t end = std::min(version.find('.'), version.size());
        std::int64_t part = 0;
        if (!JsonValue::number(version.substr(0, end), part)) return -1;
        number += part * worth;
        version.remove_prefix(std::min(end + 1, version.size()));
    }
    return number;
}

std::string newestFirst(const std::vector<std::pair<std::string, std::string>>& releaseNotes) {
    std::multimap<std::int64_t, std::string_view, std::greater<>> byVersion; // equal ones stay in order
    for (const auto& [version, note] : releaseNotes) byVersion.emplace(versionNumber(version), note);
    std::string text;
    for (const auto& [number, note] : byVersion) text.append(note) += '\n';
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
    if (!playerPersistence.player()) replaceDamagedData();
    askServer(*this);
}

void AuthFlow::startAgain(Tracked& owner) {
    hadLocalData = isLate = true;
    askServer(owner);
}

void AuthFlow::askServer(Tracked& owner) {
    sendCommand(
        GetUserDataCommand{deviceId, engine().device.appVersion}, owner,
        [this](const GetUserDataCommand::Response& response) { onGetUserData(response); },
        [this](const std::string& error) { end(error); });
}

// A new game must never take the place of the server's, so what the server confirmed last goes on.
void AuthFlow::replaceDamagedData() {
    hadLocalData = false;
    if (const PlayerData* confirmed = synchronizedPlayerData.player())
        playerPersistence.setPlayerData(confirmed->createCopy());
    else
        playerPersistence.setInitialData();
}

void AuthFlow::onGetUserData(const GetUserDataCommand::Response& response) {
    if (response.data) {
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
        isDecided = true;
        return end("Mandatory update applied");
    case StatusCode::RESET_USER: return resetUser();
    default: return end(concat("sign-in refused: ", describe(response.status_code)));
    }
}

void AuthFlow::onAccountFound(const GetUserDataCommand::Data& data) {
    const PlayerData* confirmed = synchronizedPlayerData.player();
    const bool isUnconfirmed = hadLocalData && confirmed && confirmed->uploadDataTime != playerPersistence.player()->uploadDataTime;
    const bool isOwnGame = (isLate || isUnconfirmed) && data.lastDeviceId == deviceId; // newer here, if by a life alone
    if (!doLocalChangesExist() && !isOwnGame) {
        isDecided = true;
        engine().log.info("Remote player data applied");
        synchronizedPlayerData.setPlayerData(data.userData->createCopy());
        synchronizedPlayerData.saveSoon();
        goOnWith(*data.userData);
        playerDataTimestampHolder.timestamp = data.timestamp;
        return end(AUTH_COMPLETED);
    }
    const bool isElsewhere = data.lastDeviceId != deviceId || isServerAheadOfUnknownProgress(*data.userData);
    const bool isTheSame = PlayerDataComparer::compare(playerPersistence.player(), data.userData.get());
    if (isElsewhere && !isTheSame) return resolveConflict(data);

    engine().log.info("Local changes found. Initiate upload playerData.");
    playerDataTimestampHolder.timestamp = data.timestamp;
    upload(false, AUTH_COMPLETED);
}

bool AuthFlow::doLocalChangesExist() const {
    return hadLocalData && !PlayerDataComparer::compare(playerPersistence.player(), synchronizedPlayerData.player());
}

// A game that was installed anew and then played offline must not take the place of what the same device had reached before.
bool AuthFlow::isServerAheadOfUnknownProgress(const PlayerData& remote) const {
    const PlayerData& local = *playerPersistence.player();
    return !synchronizedPlayerData.player() &&
           (remote.currentLevel > local.currentLevel || remote.coins.paidCoins() > local.coins.paidCoins());
}

void AuthFlow::resolveConflict(const GetUserDataCommand::Data& data) {
    const auto onSelected = [this, remote = data.userData](bool isRemoteSelected) {
        if (isRemoteSelected) goOnWith(*remote);
        upload(true, "Conflict resolved");
    };
    if (!GameSession::Instance()->startProgressSelection(*playerPersistence.player(), *data.userData, onSelected))
        end(ProgressUploader::CONFLICT);
}

// Saved at once: a kill would bring back the game that gave way, and the next sign-in could send it over this one.
void AuthFlow::goOnWith(const PlayerData& remote) {
    playerPersistence.setPlayerData(remote.createCopy());
    playerPersistence.saveSoon();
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
    playerPersistence.setInitialData();
    playerPersistence.saveSoon();
    GameSession::Instance()->resetTrackingData();
    upload(true, AUTH_COMPLETED);
}

void AuthFlow::upload(bool isForced, std::string info) {
    isDecided = true;
    progressUploader.startUploading(
        isForced, [this, info = std::move(info)] { end(info); }, [this](const std::string& error) { end(error); });
}
