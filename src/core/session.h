// The one object that lives for the whole run. It starts the game's services and leads to them.
#pragma once

#include "core/service_locator.h"
#include "core/tracking.h"
#include "engine/event.h"
#include "engine/object.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

class IGameParametersProvider;
class IScreenPopups;
class PlayerData;
struct ProductData;

class IServicesInitializer { // fills the locator, and goes on doing so as the servers answer
public:
    virtual ~IServicesInitializer() = default;
    virtual void initServices(IServiceLocator& serviceLocator) = 0;
};

class GameSession : public Component {
public:
    GameSession();
    ~GameSession() override;

    // Made on first access; none once it has been destroyed.
    static GameSession* Instance();
    static bool isRunning(); // without making one
    static GameSession* createInstance() { return Instance(); }
    static void destroyInstance();
    static IServiceLocator* getServiceLocator();
    static IGameParametersProvider& getGameParams();
    static void beginRun(); // after a destroyed session another run may follow in the same process
    static inline std::function<std::unique_ptr<IServicesInitializer>()> newServicesInitializer; // none: the locator stays bare

    // How far the start has come, in this order; screens wait for the last two.
    Event<void()> OnInitComponents;
    bool areComponentsInitialized = false; // the first services stand
    bool isReady = false;                  // the documents are there, and the sign-in begins
    Event<void()> OnAuthProcessComplete;
    bool isAuthProcessComplete() const; // all services stand, and every listener of the event has returned
    Event<void()> OnConfigsReadyToUse;
    bool areConfigsReady = false;                    // a level download has ended
    std::unique_ptr<IServiceLocator> serviceLocator; // one that is set before the start keeps its services

    // Popups of the scene; nothing happens where it has none.
    IScreenPopups* getPopupManager() const;
    void showLoadingScreen();
    void hideLoadingScreen();
    void showErrorPopup(std::string_view error, const ProductData* productData = nullptr);
    void onPurchaseError(std::string_view errorDescription); // the shop couldn't hand over a pack
    void checkMandatoryUpdate();                             // stops players whose version the server no longer serves
    // Asks the player which of two profiles to keep. False: the scene can't ask, and nobody will answer.
    bool startProgressSelection(const PlayerData& localData, const PlayerData& remoteData,
                                std::function<void(bool isRemoteSelected)> onProgressSelected);
    // Seconds that a server may take for a reply. The whole start has ten, the player's own choices not counted.
    float getPatience() const;

    // The player's account at a social network
    bool isLoggedToFacebook() const;
    void loginToFacebook(std::function<void()> onConnect); // called when the login fails, or the server has linked the account
    void logOutFacebook();

    // Lives, stars, coins
    int GetLives() const;
    int getMinutesToFullLives() const;
    int getLivesPrice() const;
    void returnLive();
    void lostLive();
    int GetStars() const;
    void addStarAfterWin();
    void useStarOnRoom();
    int GetCoins() const;
    void AddFreeCoins(int addValue);
    bool canWeBuy(CoinsSpentReason spentReason, std::string_view source, int price); // takes the coins if they suffice

    // The offer of more moves, by the number of earlier purchases in this attempt
    int getEndGameBoosterPrice(int failCounter) const;
    int getEndGameBoosterMoves(int failCounter) const;
    bool tryToBuyEndGameBooster(int failCounter);

    // Profile
    int GetPlayerId() const; // -1: none yet
    void SetPlayerId(int id);
    void saveData();
    void uploadUserData();
    void resetMetaData();

    // Tracking
    void InvokeTrackingEvent(Tracking type, const TrackingParam& value = {});
    template <class T> void InvokeTrackingEvent(Tracking type, T value) { InvokeTrackingEvent(type, TrackingParam{value}); }
    bool isLevelStarted() const;
    void resetTrackingData();
    void sendCoinsGainedEvent(CoinsGainedReason reason, std::string_view source);
    void sendFreeCoinsGainEvent();
    void sendCoinsSpentEvent(CoinsSpentReason reason, std::string_view source);
    void checkInstallEventTriggerPoint();

    // Sound switches; muted before the services stand
    bool soundsMute() const;
    bool musicMute() const;
    void setSoundsMute(bool value);
    void setMusicMute(bool value);

    void fillParameters(IGameParametersProvider& gameParameters); // the board's timings

protected:
    void created() override;
    void paused(bool isPause) override;
    void destroyed() override;

private:
    void onGetFacebookUserName(const std::map<std::string, std::string>& rawResult);
    void saveInbox();
    std::unique_ptr<IServicesInitializer> initializer;
    double patienceEnd = 0; // of the start, on the engine's clock
};

// The registered service; a missing one is a programming error.
template <class T> T& service() { return *GameSession::getServiceLocator()->template getService<T>(); }

template <class T> T* serviceIfAny() { // for what also runs before the services stand, or after the session has ended
    IServiceLocator* locator = GameSession::getServiceLocator();
    return locator && locator->hasService<T>() ? locator->getService<T>() : nullptr;
}
