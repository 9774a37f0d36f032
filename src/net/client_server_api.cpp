/*
 * Joins the sign-in, the uploads and the link to a Facebook account, which share the stamp of the
 * server's game and a copy of the game it confirmed last. These are built in created, so nothing
 * else may be called before it. Uploads are refused until the sign-in has settled whose game goes
 * on. A request for a link ends at once if there is no conflict; otherwise the player may have to
 * choose, a second request checks that the account's game is still the same, and an upload
 * follows.
 */
#include "net/client_server_api.h"
#include "core/timestamp_holder.h"
#include "engine/services.h"
#include "meta/player_persistence_manager.h"
#include "net/player_data_comparer.h"

namespace {
constexpr const char *TIMESTAMP_FILE = "playerDataTimestamp.json", *SYNCHRONIZED_DATA_FILE = "SynchronizedPlayerData.json";
}

void ClientServerAPI::created() {
    auto& actions = service<IApplicationActions>();
    const auto& encryption = service<IFileEncryption>();
    auto& player = service<IPlayerPersistenceManager>();
    playerDataTimestampHolder =
        std::make_unique<TimestampHolder>(actions, concat(engine().files.dataFolder, "/", TIMESTAMP_FILE), encryption);
    lastSynchronizedPlayerData =
        std::make_unique<PlayerPersistenceManager>(SYNCHRONIZED_DATA_FILE, encryption, service<IConfigProvider>());
    // Read before any sign-in, which falls back on this copy when the device's own profile is gone
    // or can't be read.
    lastSynchronizedPlayerData->load();
    actions.onPause.add(this, [this] { lastSynchronizedPlayerData->save(); });
    // The uploader comes first, because the sign-in keeps a reference to it. Both work on the same
    // profile, confirmed copy and stamp.
    progressUploader = std::make_unique<ProgressUploader>(player, *lastSynchronizedPlayerData, *playerDataTimestampHolder);
    authFlow = std::make_unique<AuthFlow>(player, *lastSynchronizedPlayerData, *playerDataTimestampHolder, *progressUploader);
    authFlow->onAuthCompleted.add(this, &ClientServerAPI::onCompleteAuth);
}

void ClientServerAPI::destroyed() {
    if (isAuthProcessComplete) lastSynchronizedPlayerData->save();
}

void ClientServerAPI::startAuth() { start(authenticate()); }

Routine ClientServerAPI::authenticate() {
    // Puts the sign-in off by a frame, so startAuth returns before any of it has run.
    co_await nextFrame();
    authFlow->startAuth();
}

bool ClientServerAPI::needsSignIn() const {
    if (!service<IConnectionChecker>().hasConnection) return false;
    const std::string socialId = service<IFacebookManager>().getFacebookAppScopedUserID();
    const bool isLinked = socialId.empty() || socialId == progressUploader->linkedId; // else no answer could be used yet
    // An unsettled game needs the sign-in in any case. A settled one needs it only for a Facebook
    // id that isn't linked yet, and not while a request for that is under way, or each call would
    // send another.
    return !isGameSettled() || (!isLinked && !isLinking);
}

void ClientServerAPI::signInFromLobby(ILobby& lobby) {
    // A settled game can lack only the link. Otherwise the whole sign-in runs again, and the link
    // is left to a later call.
    isGameSettled() ? sendFacebookConnectionCommand([] {}) : authFlow->startAgain(lobby);
}

void ClientServerAPI::onCompleteAuth(const std::string& info) {
    engine().log.info(concat("[ClientServerAPI] ", info));
    // Only the first sign-in gets past this line. It counts as complete whatever info says, even
    // if that is an error.
    if (isAuthProcessComplete) return GameSession::Instance()->checkMandatoryUpdate(); // the game runs already
    onAuthComplete(info);
    isAuthProcessComplete = true;
}

void ClientServerAPI::startUploadDataFlow(bool forceUpdate) {
    // Reported like a failed upload, so whoever waits for the outcome is told.
    if (!authFlow->isSettled()) return onUserDataUploadError("the next sign-in settles whose progress goes on");
    progressUploader->startUploading(
        forceUpdate, [this] { onUserDataUploaded(); }, [this](const std::string& error) { onUserDataUploadError(error); });
}

void ClientServerAPI::sendFacebookConnectionCommand(std::function<void()> onConnect) {
    isLinking = true;
    const std::string socialId = service<IFacebookManager>().getFacebookAppScopedUserID();
    sendCommand(
        FacebookConnectionCommand{service<IDeviceIdentifierProvider>().getDeviceId(), socialId}, *this,
        [this, socialId, onConnect = std::move(onConnect)](const FacebookConnectionCommand::Response& response) {
            isLinking = false;
            // The player may have logged out or changed accounts since the request. The answer
            // then belongs to another id and is dropped, but onConnect still runs.
            const bool isLoggedIn = service<IFacebookManager>().getFacebookAppScopedUserID() == socialId; // still
            isLoggedIn ? onSendFacebookConnection(response, onConnect) : onConnect();
        },
        [this](const std::string& error) {
            isLinking = false;
            engine().log.warning(concat("[ClientServerAPI] no link to the account: ", error));
        });
}

void ClientServerAPI::onSendFacebookConnection(const FacebookConnectionCommand::Response& response,
                                               const std::function<void()>& onConnect) {
    const bool isConflict = response.status_code == StatusCode::ACCOUNTS_CONFLICT;
    const bool hasAnswer = response.status_code == StatusCode::SUCCESS || isConflict;
    // A conflict can't be settled without the account's game, while a success may come without
    // one.
    if (!hasAnswer || !response.data || (isConflict && !response.data->userData)) {
        engine().log.warning(concat("[ClientServerAPI] no link to the account: ", describe(response.status_code)));
        return;
    }
    // Another device may have gone on: with the stamp of its game the next upload would take the place of that unasked.
    const bool isKnown = PlayerDataComparer::compare(response.data->userData.get(), lastSynchronizedPlayerData->player());
    if (isConflict || isKnown) playerDataTimestampHolder->timestamp = response.data->timestamp;
    const auto link = [this] { progressUploader->linkedId = service<IFacebookManager>().getFacebookAppScopedUserID(); };
    // A choice counts for one answer only, and only if the account's game is still the one
    // confirmed when the player chose. If it has moved on, a conflict is put to the player again.
    const bool isChosen = std::exchange(hasChosen, false) && isKnown;
    if (!isConflict && !isChosen) return link(), onConnect();
    if (!authFlow->isSettled()) return onConnect(); // the lobby signs in first, and then links the two

    const auto tellServer = [this, onConnect, link] {
        link();
        // The link is noted before the upload and taken back if that fails, so needsSignIn asks
        // for it again. onConnect runs either way.
        progressUploader->startUploading(true, onConnect, [this, onConnect](const std::string&) {
            progressUploader->linkedId.clear();
            onConnect();
        });
    };
    const PlayerData* own = service<IPlayerPersistenceManager>().player();
    const bool isOneGame = PlayerDataComparer::compare(own, response.data->userData.get());
    // Two equal games leave nothing to choose, so the player isn't asked.
    if (isChosen || isOneGame) return tellServer();
    // Meanwhile another device may go on there, so the server is asked once more.
    const auto onChosen = [this, onConnect] {
        // Must be set before the request, whose answer reads and clears it to go straight to the
        // upload.
        hasChosen = true;
        sendFacebookConnectionCommand(onConnect);
    };
    // If nobody can be asked now, linkedId stays as it was and the caller goes on without the
    // link.
    if (scene::isEnding() || !authFlow->letPlayerChoose(*response.data, onChosen)) onConnect();
}

void ClientServerAPI::sendFacebookDisconnectionCommand() {
    // Forgotten at once, whatever the server answers, so needsSignIn asks for a new link while a
    // Facebook id is present.
    progressUploader->linkedId.clear();
    sendCommand(
        FacebookDisconnectionCommand{service<IDeviceIdentifierProvider>().getDeviceId()}, *this,
        [](const FacebookDisconnectionCommand::Response&) {},
        [](const std::string& error) { engine().log.warning(concat("[ClientServerAPI] the account stays linked: ", error)); });
}
