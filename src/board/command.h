// Every change of the board is a command: each attempt has one of each, and others run them by type.
//
//     attempt.commands.runCommand<CommandTypes::SHUFFLE_ENTITIES>([](bool hasMove) { ... });
//
// A new one takes a line in command_types.h, a class, and its registration:
//
//     class PieDestroyCommand final : public Command<CommandTypes::PIE_DESTROY> {
//     public:
//         using Command::Command;
//         void execute(Cell& pie, Done done) override;
//     };
#pragma once

#include "board/attempt.h"
#include "board/command_types.h"

#include <concepts>
#include <functional>
#include <map>

class BaseCommand : public std::enable_shared_from_this<BaseCommand> {
public:
    explicit BaseCommand(Attempt& attempt) : attempt(attempt) {}
    virtual ~BaseCommand() = default;

    virtual void destroy() {} // its attempt is over, though it may still be running

protected:
    Attempt& attempt;

private:
    friend class CommandRunner;
    bool isDestroyed = false; // completes no more
};

template <CommandTypes TYPE_, class Takes = typename ContractOf<TYPE_>::Takes> class Command;
template <CommandTypes TYPE_, class... T> class Command<TYPE_, void(T...)> : public BaseCommand {
public:
    static constexpr CommandTypes TYPE = TYPE_;
    using Done = std::function<typename ContractOf<TYPE>::Gives>;

    using BaseCommand::BaseCommand;
    virtual void execute(T... given, Done done) = 0; // calls done exactly once, now or later
};

// One that is no more than a function.
template <CommandTypes TYPE, class Takes = typename ContractOf<TYPE>::Takes> class FunctionCommand;
template <CommandTypes TYPE, class... T> class FunctionCommand<TYPE, void(T...)> final : public Command<TYPE> {
public:
    using typename Command<TYPE>::Done;
    using Function = std::function<void(T..., Done)>;

    FunctionCommand(Attempt& attempt, Function function) : Command<TYPE>(attempt), function(std::move(function)) {}
    void execute(T... given, Done done) override { function(std::forward<T>(given)..., std::move(done)); }

private:
    Function function;
};

// Each folder names its commands at the start of the game. A later one takes the place of an earlier one of its type.
using CommandMaker = std::function<std::unique_ptr<BaseCommand>(Attempt&)>;
void setCommandMaker(CommandTypes type, CommandMaker make);
template <class T, class... A> void registerCommand(A... arguments) {
    static_assert(std::derived_from<T, Command<T::TYPE>>);
    setCommandMaker(T::TYPE, [=](Attempt& attempt) { return std::make_unique<T>(attempt, arguments...); });
}
void checkCommandsAreRegistered(); // one that is missing is a fault of the program

class CommandRunner {
public:
    explicit CommandRunner(Attempt& attempt) : attempt(attempt) {}
    ~CommandRunner();

    void createCommands(); // when the attempt is complete
    template <class T, class... A> void replaceCommand(A&&... arguments) {
        pool[T::TYPE] = std::make_shared<T>(attempt, std::forward<A>(arguments)...);
    }
    void destroyCommandPool(); // what still runs completes no more

    // Give it what the command takes and, if that matters to you, what follows its end.
    template <CommandTypes TYPE, class... A> void runCommand(A&&... arguments) {
        if (const std::shared_ptr<BaseCommand> command = find(TYPE))
            run(static_cast<Command<TYPE>&>(*command), std::forward<A>(arguments)...);
    }

private:
    template <CommandTypes TYPE, class... T>
    static void run(Command<TYPE, void(T...)>& command, std::type_identity_t<T>... given,
                    typename Command<TYPE>::Done onComplete = {}) {
        command.execute(std::forward<T>(given)...,
                        [running = command.weak_from_this(), onComplete = std::move(onComplete)](auto&&... result) {
                            const std::shared_ptr<BaseCommand> command = running.lock();
                            if (command && !command->isDestroyed && onComplete)
                                onComplete(std::forward<decltype(result)>(result)...);
                        });
    }
    std::shared_ptr<BaseCommand> find(CommandTypes type) const;

    Attempt& attempt;
    std::map<CommandTypes, std::shared_ptr<BaseCommand>> pool; // a retry may begin inside a running command
};
