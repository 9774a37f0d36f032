// The player's profile as a level needs it, and a level that the test brings: nothing is stored, everything can be read.
#pragma once

#include "app/registration.h"
#include "board/level_guests.h"
#include "board/matching/player_field_behaviour_manager.h"
#include "core/economy_config.h"
#include "core/game_parameters.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/rtba_config.h"
#include "core/server_services.h"
#include "core/session.h"
#include "core/tracking.h"
#include "engine/json.h"
#include "engine/resources.h"

#include <algorithm>
#include <vector>

struct LevelServices {
    explicit LevelServices(std::shared_ptr<const LevelVO> level) {
        loader.level = std::move(level);
        registerGame();
        GameSession::newServicesInitializer = nullptr;
        GameSession& session = *GameSession::Instance();
        IServiceLocator& locator = *session.serviceLocator;
        locator.registerService<ILevelLoader>(&loader);
        locator.registerService<ILevelProgression>(&progression);
        locator.registerService<IPlayerCoinsManager>(&coins);
        locator.registerService<ILivesManager>(&lives);
        locator.registerService<IConfigProvider>(&configs);
        locator.registerService<ISceneDataManager>(&scenes);
        locator.registerService<ITrackingSystem>(&tracking);
        locator.registerService<IPlayerPersistenceManager>(&profile);
        locator.registerService<IClientServerAPI>(&server);
        locator.registerService<IGameOfWhalesManager>(&offers);
        locator.registerService<IQuestUpdateSender>(&quests);
        locator.registerService<IGameOfWhalesParametersMaker>(&offersParameters);
        locator.registerService<ISpecialOfferAvailabilityChecker>(&specialOffers);
        locator.registerService<ISoundSettings>(&sounds);
        locator.registerService<IPlayerFieldBehaviourManager>(&behaviour);
        session.fillParameters(parameters);
        locator.registerService<IGameParametersProvider>(&parameters);
    }
    ~LevelServices() { GameSession::destroyInstance(); }

    struct : ILevelLoader {
        std::shared_ptr<const LevelVO> level;
        std::shared_ptr<const LevelVO> load(LevelID) override { return level; }
    } loader;
    struct : ILevelProgression {
        LevelID current{1, 1};
        LevelID getCurrentLevelId() const override { return current; }
        void setCurrentLevel(int levelId, int version) override { current = {levelId, version}; }
        LevelID getMaxLevel() const override { return {100, 1}; }
        void gotoNextLevel() override { ++current.id; }
        void gotoPreviousLevel() override { --current.id; }
    } progression;
    struct : IPlayerCoinsManager {
        int free = 0, levelsStarted = 0;
        mutable Coins purse;
        Coins& coins() const override { return purse; }
        void setCoins(Coins*) override {}
        void setDefaultValue() override {}
        int getFreeCoinsGained() const override { return free; }
        int getPaidCoinsGained() const override { return 0; }
        int getFreeCoinsSpent() const override { return 0; }
        int getPaidCoinsSpent() const override { return 0; }
        void buy(int price) override { free -= price; }
        void addPaidCoins(int) override {}
        void addFreeCoins(int award) override { free += award; }
        void onLevelStarted() override { ++levelsStarted; }
    } coins;
    struct : ILivesManager {
        int lives = 5;
        void start() override {}
        void setDefaultValues() override {}
        int getLives() const override { return lives; }
        void removeLife() override { --lives; }
        void addLife() override { ++lives; }
        void update(float) override {}
        void onBecameActive() override {}
        int getSecondsToNewLife() const override { return 0; }
        int getUnlimitedLivesSeconds() const override { return 0; }
        bool hasMaxLives() const override { return lives == 5; }
        void setLivesToMax() override { lives = 5; }
        void setUnlimitedLives(int) override {}
    } lives;
    struct : IConfigProvider {
        EconomyConfig economy;
        RtbaConfig rtba = JsonDocument(*resources::text("Data/Configs/rtba")).root().as<RtbaConfig>();
        std::shared_ptr<const BaseConfig> getConfig(std::string_view name) const override {
            const BaseConfig& config = name == RtbaConfig::NAME ? static_cast<const BaseConfig&>(rtba) : economy;
            return {std::shared_ptr<void>(), &config};
        }
        void setConfig(std::shared_ptr<const BaseConfig>) override {}
        int getConfigVersion(std::string_view) const override { return 1; }
        bool hasConfig(std::string_view) const override { return true; }
        std::vector<std::shared_ptr<const BaseConfig>> getConfigList() const override { return {}; }
    } configs;
    struct : ISceneDataManager {
        std::vector<Scenes> asked;
        void LoadScene(Scenes name) override { asked.push_back(name); }
        void LoadSceneAndWait(Scenes name) override { asked.push_back(name); }
        void ActivateLoadedLevel() override {}
    } scenes;
    struct : ITrackingSystem {
        std::vector<Tracking> events;
        void Invoke(Tracking type, const TrackingParam&) override { events.push_back(type); }
        bool isLevelStarted() const override { return true; }
        void resetData() override {}
        auto count(Tracking type) const { return std::ranges::count(events, type); }
    } tracking;
    struct : IPlayerPersistenceManager {
        mutable PlayerData data;
        PlayerData* player() const override { return &data; }
        void setPlayerData(std::unique_ptr<PlayerData>) override {}
        void setInitialData() override {}
        void save() override {}
        void load() override {}
        bool localDataExist() const override { return false; }
        void dropMeta() override {}
    } profile;
    struct : IClientServerAPI {
        int uploads = 0;
        void startAuth() override {}
        bool needsSignIn() const override { return false; }
        void signInFromLobby(ILobby&) override {}
        void sendFacebookConnectionCommand(std::function<void()>) override {}
        void sendFacebookDisconnectionCommand() override {}
        void startUploadDataFlow(bool) override { ++uploads; }
    } server;
    struct : IQuestUpdateSender {
        int levelsWon = 0;
        void setCurrentQuestInfo(int, int) override {}
        void updateQuest(int progression) override { levelsWon += progression; }
    } quests;
    struct : IGameOfWhalesManager {
        void convertingEvent(const std::map<std::string, std::int64_t>&, std::string_view) override {}
        void profileEvent(const std::map<std::string, std::int64_t>&) override {}
    } offers;
    struct : IGameOfWhalesParametersMaker {
        std::map<std::string, std::int64_t> makeProfileParameters() const override { return {}; }
    } offersParameters;
    struct : ISpecialOfferAvailabilityChecker {
        void check() override {}
    } specialOffers;
    struct : ISoundSettings {
        void setSoundsMute(bool) override {}
        void setMusicMute(bool) override {}
        bool isMuted = true;
        bool soundsMute() const override { return isMuted; }
        bool musicMute() const override { return true; }
    } sounds;
    PlayerFieldBehaviourManager behaviour;
    GameParametersProvider parameters;
};
