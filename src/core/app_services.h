// The services of the application core. Each is found through the session: service<ITimerManager>().
#pragma once

#include "core/types.h"
#include "engine/event.h"

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class DataBindContext;
struct BaseConfig;
struct LevelContainerVO;
struct LevelVO;

// The app's life, for services that are no components. The time away reaches nobody through onUpdate.
class IApplicationActions {
public:
    virtual ~IApplicationActions() = default;
    Event<void()> onStart, onPause, onResume;
    Event<void(float seconds)> onUpdate;
};

class ISceneDataManager {
public:
    virtual ~ISceneDataManager() = default;
    Scenes currentScene = Scenes::Intro;
    virtual void LoadScene(Scenes name) = 0; // current at once; the old scene runs to the end of the frame
    virtual void LoadSceneAndWait(Scenes name) = 0;
    virtual void ActivateLoadedLevel() = 0;
};

// Countdowns in seconds.
class ITimer {
public:
    virtual ~ITimer() = default;
    Event<void(int secondsLeft)> onTick; // each time the whole seconds left, rounded up, have dropped
    Event<void()> onExpire;
    virtual double value() const = 0; // seconds left
    virtual void setValue(double seconds) = 0;
    virtual void set(double seconds) = 0; // its starting value too
    virtual bool isExpired() const = 0;
    virtual void rewind() = 0; // to its starting value
};
class ITimerManager {
public:
    virtual ~ITimerManager() = default;
    virtual std::shared_ptr<ITimer> scheduleTimer(std::string_view timerKey, int seconds) = 0; // replaces one of that key
    virtual std::shared_ptr<ITimer> getTimer(std::string_view timerKey) const = 0;             // none when the key is unknown
    virtual bool hasTimer(std::string_view timerKey) const = 0;
    virtual void removeTimer(std::string_view timerKey) = 0; // at the end of the next update
    virtual void update(float dt) = 0;
    virtual void onSuspend(int timestamp) = 0;
    virtual void onBecameActive(int timestamp) = 0; // catches up the time away in one step
};

class IFileEncryption {
public:
    virtual ~IFileEncryption() = default;
    bool NEED_CRYPT = false; // whether the game's files are encrypted
    virtual std::string encrypt(std::string_view text) const = 0;
    virtual std::optional<std::string> decrypt(std::string_view crypted) const = 0; // none: not written with this key
};

class ITimestampHolder { // a number that is saved whenever the app is paused
public:
    virtual ~ITimestampHolder() = default;
    virtual void save() = 0;
    int timestamp = 0;
};

// The named documents with the game's tunable rules. A newer version may replace one while no popup is open: ask at each use.
class IConfigProvider {
public:
    virtual ~IConfigProvider() = default;
    Event<void()> onUpdated;                                        // the server has sent some
    template <class T> std::shared_ptr<const T> getConfig() const { // a missing one is a programming error
        return std::dynamic_pointer_cast<const T>(getConfig(T::NAME));
    }
    virtual std::shared_ptr<const BaseConfig> getConfig(std::string_view name) const = 0;
    virtual void setConfig(std::shared_ptr<const BaseConfig> config) = 0; // under its own name
    virtual int getConfigVersion(std::string_view name) const = 0;
    virtual bool hasConfig(std::string_view name) const = 0;
    virtual std::vector<std::shared_ptr<const BaseConfig>> getConfigList() const = 0; // the first added first
};

// Timings and step counts of the board, by the keys of GameParametersKeys.
class IGameParametersProvider {
public:
    virtual ~IGameParametersProvider() = default;
    virtual void setValue(std::string_view key, int value) = 0; // once for each key and type
    virtual void setValue(std::string_view key, float value) = 0;
    virtual void setValue(std::string_view key, std::string value) = 0;
    virtual int getIntValue(std::string_view key) const = 0;
    virtual float getFloatValue(std::string_view key) const = 0;
    virtual const std::string& getStringValue(std::string_view key) const = 0;
};

class ISoundSettings {
public:
    virtual ~ISoundSettings() = default;
    virtual void setSoundsMute(bool mute) = 0;
    virtual void setMusicMute(bool mute) = 0;
    virtual bool soundsMute() const = 0;
    virtual bool musicMute() const = 0;
};

class IDeviceIdentifierProvider {
public:
    virtual ~IDeviceIdentifierProvider() = default;
    virtual std::string getDeviceId() = 0; // never empty
};

class IPushNotificationsManager {
public:
    virtual ~IPushNotificationsManager() = default;
    virtual void register_() = 0;
    virtual void scheduleNotifications(int minutesToFullLives) = 0;
    virtual void cancelNotifications() = 0;
};

class IInboxMessagesStorage {
public:
    virtual ~IInboxMessagesStorage() = default;
    virtual void load() = 0;
    virtual void save() = 0;
};

// Level files: built in and downloaded ones.
class ILevelPersistenceManager {
public:
    virtual ~ILevelPersistenceManager() = default;
    virtual void setLevel(const LevelContainerVO& levelContainer) = 0;
    virtual void setLevel(const LevelVO& level, LevelID levelId, int timestamp) = 0;
    virtual std::optional<LevelContainerVO> getLevel(LevelID levelId) const = 0;
};
class ILevelPersistenceMetadata {
public:
    virtual ~ILevelPersistenceMetadata() = default;
    virtual LevelID getMaxLevel() const = 0;
    virtual int getMaxLevelVersion(int levelId) const = 0;
};
class ILevelLoader {
public:
    virtual ~ILevelLoader() = default;
    virtual std::shared_ptr<const LevelVO> load(LevelID levelId) = 0; // none when there is no such level
};
class ILevelsDownloader {
public:
    virtual ~ILevelsDownloader() = default;
    Event<void()> onDownloadStarted, onDownloadComplete; // complete also after a failure
    virtual double loadPercent() const = 0;              // 0 to 1
    virtual bool isLoading() const = 0;
    virtual void startDownload() = 0;
    virtual void askForMissing(int level) = 0; // the one to play next
};

// The data that screens are bound to.
class IModel {
public:
    virtual ~IModel() = default;
    virtual DataBindContext& getRootContext() = 0;
};
