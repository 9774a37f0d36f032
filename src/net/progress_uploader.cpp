/*
 * Sends the player's profile to the server and keeps what comes back as the synchronized copy.
 * Callers queue up in waiting; uploadForAll serves all of them with one request, and end gives
 * each its result and starts the next round for those who came meanwhile. isUploading guards this
 * cycle, so every outcome has to pass through end.
 */
#include "net/progress_uploader.h"
#include "engine/services.h"

#include <algorithm>

void StoredProgress::wasRead(const JsonValue& from) {
    const auto profile = from.find("userData"); // none: an earlier record of the same name brought it
    const std::string fault = userData && profile ? findMissingMember(*profile) : "";
    if (fault.empty()) return;
    engine().log.info(concat("the server's profile is left out: ", fault)); // who has no account may be sent an empty one
    // store then finds no profile and reports the upload as failed, instead of confirming an
    // incomplete one.
    userData = nullptr;
}

ProgressUploader::ProgressUploader(IPlayerPersistenceManager& playerPersistence,
                                   IPlayerPersistenceManager& synchronizedPlayerPersistence,
                                   ITimestampHolder& playerDataTimestampHolder)
    : playerPersistence(playerPersistence),
      synchronizedPlayerPersistence(synchronizedPlayerPersistence),
      playerDataTimestampHolder(playerDataTimestampHolder) {}

void ProgressUploader::startUploading(bool forceUpload, std::function<void()> onUploadCompleted,
                                      std::function<void(const std::string& error)> onUploadError) {
    waiting.push_back({forceUpload, std::move(onUploadCompleted), std::move(onUploadError)});
    uploadForAll();
}

void ProgressUploader::uploadForAll() {
    if (isUploading || waiting.empty()) return;
    // Set before sending, because the command can fail at once and end clears it again.
    isUploading = true;
    // Taking the whole list leaves an empty one for callers who arrive during the upload; their
    // progress may be newer than the profile sent now.
    const std::vector<Waiting> served = std::exchange(waiting, {});
    const std::string socialId = service<IFacebookManager>().getFacebookAppScopedUserID();
    const UploadUserDataCommand command{.deviceId = service<IDeviceIdentifierProvider>().getDeviceId(),
                                        .facebookId = socialId == linkedId ? socialId : "",
                                        .userData = {writeJson(*playerPersistence.player())},
                                        .timestamp = playerDataTimestampHolder.timestamp,
                                        .forceUpdate = std::ranges::any_of(served, &Waiting::isForced)};
    sendCommand(
        command, *this, [this, served](const auto& response) { end(served, store(response)); },
        [this, served](const std::string& error) { end(served, error); });
}

void ProgressUploader::end(const std::vector<Waiting>& served, const std::optional<std::string>& error) {
    // Both flags are set before the callbacks, which may read isRefused or start a new upload
    // themselves. If one does, the call at the end finds an upload running or nobody waiting, and
    // returns.
    isUploading = false;
    isRefused = error.has_value();
    for (const Waiting& one : served) error ? one.failed(*error) : one.completed();
    uploadForAll();
}

std::optional<std::string> ProgressUploader::store(const UploadUserDataCommand::Response& response) {
    // Passed on as the bare constant, so that callers can tell a conflict from other errors by
    // comparing the text.
    if (response.status_code == StatusCode::ACCOUNTS_CONFLICT) return CONFLICT;
    if (response.status_code != StatusCode::SUCCESS) return concat("upload refused: ", describe(response.status_code));
    if (!response.data->userData) return "the reply to the upload has no profile";
    confirm(*response.data);
    return std::nullopt;
}

// The profile must not be null; store checks that before it calls this, and other callers have to
// do the same.
void ProgressUploader::confirm(const StoredProgress& stored) {
    isRefused = false;
    synchronizedPlayerPersistence.setPlayerData(stored.userData->createCopy());
    synchronizedPlayerPersistence.save();
    // The next upload sends this timestamp, which tells the server which of its states the game
    // last saw.
    playerDataTimestampHolder.timestamp = stored.timestamp;
    playerDataTimestampHolder.save();
}
