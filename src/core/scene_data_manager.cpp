#include "core/scene_data_manager.h"
#include "core/session.h"
#include "engine/names.h"
#include "engine/routine.h"

namespace {
constexpr float PATIENCE = .5f; // seconds until a player wants to see that something is on its way
}

void SceneDataManager::LoadScene(Scenes name) {
    LoadSceneAndWait(name);
    ActivateLoadedLevel();
}

void SceneDataManager::LoadSceneAndWait(Scenes name) {
    currentScene = name;
    waiting = name;
}

void SceneDataManager::ActivateLoadedLevel() {
    if (!waiting) return;
    scene::load(std::string(nameOf(*waiting)));
    waiting.reset();
    start([]() -> Routine {
        co_await seconds(PATIENCE);
        if (scene::isEnding()) GameSession::Instance()->showLoadingScreen();
    });
}
