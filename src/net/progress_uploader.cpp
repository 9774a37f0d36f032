#include "net/progress_uploader.h"
#include "engine/services.h"

void StoredProgress::wasRead(const JsonValue& from) {
    const std::string fault = userData ? findMissingMember(*from.find("userData")) : "";
    if (fault.empty()) return;
    engine().log.info(concat("the server's profile is left out: ", fault)); // who has no account may be sent an empty one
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
    const UploadUserDataCommand command{.deviceId = service<IDeviceIdentifierProvider>().getDeviceId(),
                                        .facebookId = service<IFacebookManager>().getFacebookAppScopedUserID(),
                                        .userData = {writeJson(*playerPersistence.player())},
                                        .timestamp = playerDataTimestampHolder.timestamp,
                                        .forceUpdate = forceUpload};
    sendCommand(
        command, *this,
        [this, onUploadCompleted = std::move(onUploadCompleted), onUploadError](const auto& response) {
            const std::optional<std::string> error = store(response);
            error ? onUploadError(*error) : onUploadCompleted();
        },
        onUploadError);
}

std::optional<std::string> ProgressUploader::store(const UploadUserDataCommand::Response& response) {
    if (response.status_code == StatusCode::ACCOUNTS_CONFLICT) return CONFLICT;
    if (response.status_code != StatusCode::SUCCESS) return concat("upload refused: ", describe(response.status_code));
    if (!response.data->userData) return "the reply to the upload has no profile";
    playerDataTimestampHolder.timestamp = response.data->timestamp;
    synchronizedPlayerPersistence.setPlayerData(response.data->userData->createCopy());
    synchronizedPlayerPersistence.saveSoon();
    return std::nullopt;
}
