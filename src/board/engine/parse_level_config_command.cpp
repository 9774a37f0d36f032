/*
 * Asks the progression service for the current level id, has the loader load that level and
 * completes with the result before execute returns.
 */
#include "board/engine/parse_level_config_command.h"

#include "core/app_services.h"
#include "core/profile_services.h"
#include "core/session.h"

void ParseLevelConfigCommand::execute(Done done) {
    done(service<ILevelLoader>().load(service<ILevelProgression>().getCurrentLevelId()));
}
