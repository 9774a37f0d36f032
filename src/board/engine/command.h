// Every change of the board is a command: the level controller makes one of each per attempt, others run them by type.
#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

class ILevelController;

enum class CommandTypes {
    PARSE_CONFIG,
    GENERATE_GAME_FIELD,
    FILL_GAME_FIELD,
    SEARCH_MATCHES,
    SHUFFLE_ENTITIES,
    WIN_ANIMATION_COMMAND,
    ADD_DEBUG_BONUS_RANDOMLY,
    ADD_DEBUG_BONUS_ON_POSITION,
    PRE_GAME_BOOSTS,
    END_GAME_BOOSTS,
    FIND_POSSIBLE_COMBINATIONS,
    CALCULATE_DAMAGE,
    FILTER_BY_TARGETS,
    P_CONVERT_AND_EXPLODE,
    P_FALL_DOWN,
    P_SWITCH_ENTITIES,
    P_BONUS_ACTIVATION,
    P_ADD_WALLPAPER,
    P_CHECK_GAMEFIELD_STABLE_AND_FILLED,
    P_PROCESS_ALGORITHM,
    SHOW_HINTS_COMMAND,
    ADD_BOTTLE_BONUSES,
    USE_HAMMER,
    USE_DICE,
    USE_TRAIN,
    USE_FIREWORK,
    PIE_DESTROY,
    TEST_P_FALL_DOWN_WITH_INIT_FALL
};

using Success = std::function<void(const std::any&)>;
class BaseCommand;

// Each folder says at the start of the game which of its commands stands for which type. A later one takes the place.
void registerCommand(CommandTypes type, std::function<std::unique_ptr<BaseCommand>()> make);
template <class T> void registerCommand(CommandTypes type) {
    registerCommand(type, [] { return std::make_unique<T>(); });
}

class BaseCommand {
public:
    virtual ~BaseCommand() = default;

    virtual void initialize(ILevelController& levelController);         // once, right after it was made
    virtual void executeExt(const std::any& data, Success success) = 0; // calls success exactly once, now or later
    virtual void clear() {}                                             // after every completed run and before destroy
    virtual void destroy() {}

    void execute(const std::any& data, Success success);
    const std::string& getName() const { return name; }
    bool isDebuggableCommand = false;

protected:
    // A helper that works on this level's board.
    template <class T> std::unique_ptr<T> createAndInitComponent() {
        auto component = std::make_unique<T>();
        component->initialize(controller);
        return component;
    }
    void log(std::string_view text) const;

    std::string name = "Base";
    ILevelController* controller = nullptr;
};

class CommandRunner {
public:
    explicit CommandRunner(ILevelController& controller) : controller(controller) {}
    ~CommandRunner();

    template <class T, class... A> T& createAndInitCommand(CommandTypes type, A&&... arguments) {
        auto command = std::make_unique<T>(std::forward<A>(arguments)...);
        T& made = *command;
        add(type, std::move(command));
        return made;
    }
    void createAndInitCommand(CommandTypes type); // the registered one; without one the type stays empty
    void runCommand(CommandTypes type, const std::any& data = {}, Success onComplete = {});
    void replace(CommandTypes type, std::unique_ptr<BaseCommand> command);
    bool has(CommandTypes type) const { return pool.contains(type); }
    void destroyCommandPool(); // what still runs completes no more

private:
    void add(CommandTypes type, std::unique_ptr<BaseCommand> command);

    ILevelController& controller;
    std::map<CommandTypes, std::shared_ptr<BaseCommand>> pool; // a retry may begin inside a running command
};
