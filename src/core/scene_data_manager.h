/*
 * Keeps the requested scene in an optional, so that choosing and loading can be separate steps.
 */
#pragma once

#include "core/app_services.h"
#include "engine/object.h"

class SceneDataManager : public Component, public ISceneDataManager {
public:
    void LoadScene(Scenes name) override;
    void LoadSceneAndWait(Scenes name) override;
    void ActivateLoadedLevel() override;

private:
    std::optional<Scenes> waiting;
};
