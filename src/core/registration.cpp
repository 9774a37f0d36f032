/*
 * Puts three component types on record under strings equal to their class names.
 */
#include "core/enviroment_switcher.h"
#include "core/session.h"
#include "core/sound_manager.h"
#include "engine/templates.h"

void registerCore() {
    registerComponent<EnviromentSwitcher>("EnviromentSwitcher");
    registerComponent<GameSession>("GameSession");
    registerComponent<SoundManager>("SoundManager");
}
