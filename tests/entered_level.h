// The game's own way into a level, in an app that is driven by hand; and the end of such an app by a kill.
#pragma once

#include "board/i_level_controller.h"
#include "core/app_services.h"
#include "core/session.h"
#include "engine/scripted.h"

#include <memory>

inline ILevelController& enterLevel(App& app) {
    service<ISceneDataManager>().LoadScene(Scenes::GameScene);
    const auto isLoaded = [] {
        return GameSession::getServiceLocator()->hasService<ILevelController>() && service<ILevelController>().isFullyGenerated;
    };
    for (int second = 0; second < 30 && !isLoaded(); ++second) app.run(1);
    return service<ILevelController>();
}

inline void endByKill(std::unique_ptr<App>& app, ScriptedServices& machine) { // what was written so far stays
    const auto files = machine.files.contents;
    const auto numbers = machine.preferences.numbers;
    app.reset();
    machine.files.contents = files;
    machine.preferences.numbers = numbers;
}
