#include "ui/popups/start_level_popup.h"

#include "core/app_services.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/popups/start_level_target.h"

void StartLevelPopup::describe(Description<StartLevelPopup>& d) {
    d.is<BasePopupWithBoosters>().fields<&StartLevelPopup::targetsContainer, &StartLevelPopup::popupHeaderText>();
}

void StartLevelPopup::setContentData() {
    const LevelID level = service<ILevelProgression>().getCurrentLevelId();
    popupHeaderText->text = concat("Level ", level.id);
    if (const auto file = service<ILevelLoader>().load(level)) showTargetRows(*targetsContainer, *file);
    BasePopupWithBoosters::setContentData();
}

void StartLevelPopup::onSuccessClicked() {
    if (!isOpen()) return;
    remain();
    successCallback();
    service<ISceneDataManager>().LoadScene(Scenes::GameScene);
}
