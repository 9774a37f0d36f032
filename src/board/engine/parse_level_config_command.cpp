#include "board/engine/parse_level_config_command.h"

#include "core/profile_services.h"
#include "core/services.h"
#include "core/session.h"

void ParseLevelConfigCommand::initialize(ILevelController& levelController) {
    name = "ParseLevelConfig";
    BaseCommand::initialize(levelController);
}

void ParseLevelConfigCommand::executeExt(const std::any&, Success success) {
    success(service<ILevelLoader>().load(service<ILevelProgression>().getCurrentLevelId()));
}
