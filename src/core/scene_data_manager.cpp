#include "core/scene_data_manager.h"
#include "engine/names.h"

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
}
