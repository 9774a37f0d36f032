#include "board/engine/command.h"

#include "board/component.h"
#include "engine/fail.h"
#include "engine/names.h"
#include "engine/services.h"

namespace {
using Makers = std::map<CommandTypes, std::function<std::unique_ptr<BaseCommand>()>>;
Makers& makers() {
    static Makers all;
    return all;
}
}

void registerCommand(CommandTypes type, std::function<std::unique_ptr<BaseCommand>()> make) { makers()[type] = std::move(make); }

void BaseCommand::initialize(ILevelController& levelController) {
    controller = &levelController;
    if (isDebuggableCommand) log(" Initialized ");
}

void BaseCommand::execute(const std::any& data, Success success) {
    if (isDebuggableCommand) log(" Execution Start ");
    executeExt(data, std::move(success));
}

void BaseCommand::log(std::string_view text) const { engine().log.info("[" + name + " Command] " + std::string(text)); }

CommandRunner::~CommandRunner() { destroyCommandPool(); }

void CommandRunner::createAndInitCommand(CommandTypes type) {
    if (const auto maker = makers().find(type); maker != makers().end()) add(type, maker->second());
}

void CommandRunner::add(CommandTypes type, std::unique_ptr<BaseCommand> command) {
    if (has(type)) fail("The command " + std::string(nameOf(type)) + " is made twice in one attempt");
    command->initialize(controller);
    pool.emplace(type, std::move(command));
}

void CommandRunner::replace(CommandTypes type, std::unique_ptr<BaseCommand> command) {
    pool.erase(type);
    add(type, std::move(command));
}

void CommandRunner::runCommand(CommandTypes type, const std::any& data, Success onComplete) {
    const auto found = pool.find(type);
    if (found == pool.end()) {
        engine().log.info("[CommandRunner] : " + std::string(nameOf(type)) + " runCommand - command not founded in base pool");
        return;
    }
    const std::shared_ptr<BaseCommand> command = found->second;
    command->execute(data,
                     [this, type, running = std::weak_ptr(command), onComplete = std::move(onComplete)](const std::any& result) {
                         const std::shared_ptr<BaseCommand> command = running.lock();
                         if (!command || !has(type) || pool.at(type) != command) return;
                         command->clear();
                         if (onComplete) onComplete(result);
                     });
}

void CommandRunner::destroyCommandPool() {
    for (auto& [type, command] : std::exchange(pool, {})) {
        command->clear();
        command->destroy();
    }
}
