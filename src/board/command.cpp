/*
 * Keeps one table of command makers for the whole program and builds each attempt's pool of
 * commands from it. Registration comes first, then the check, then createCommands.
 */
#include "board/command.h"

#include "engine/fail.h"
#include "engine/names.h"
#include "engine/services.h"

namespace {
using Makers = std::map<CommandTypes, CommandMaker>;
// A local static exists from the first call on, whatever the order of static initialisation.
Makers& makers() {
    static Makers all;
    return all;
}
}

void setCommandMaker(CommandTypes type, CommandMaker make) { makers()[type] = std::move(make); }

void checkCommandsAreRegistered() {
    // The end is the first value without a name, so the values must follow one another without
    // gaps.
    for (int type = 0; !nameOf(static_cast<CommandTypes>(type)).empty(); ++type)
        if (!makers().contains(static_cast<CommandTypes>(type)))
            fail("Nothing stands for the command " + std::string(nameOf(static_cast<CommandTypes>(type))));
}

CommandRunner::~CommandRunner() { destroyCommandPool(); }

void CommandRunner::createCommands() {
    // emplace keeps a command that already stands in the pool under this type.
    for (const auto& [type, make] : makers()) pool.emplace(type, make(attempt));
}

std::shared_ptr<BaseCommand> CommandRunner::find(CommandTypes type) const {
    if (const auto found = pool.find(type); found != pool.end()) return found->second;
    engine().log.info("[CommandRunner] : " + std::string(nameOf(type)) + " runCommand - command not founded in base pool");
    return nullptr;
}

void CommandRunner::destroyCommandPool() {
    // The pool is emptied first, so find gives nothing while commands are destroyed. The mark
    // precedes destroy(), so a completion called from there is not passed on.
    for (auto& [type, command] : std::exchange(pool, {})) {
        command->isDestroyed = true;
        command->destroy();
    }
}
