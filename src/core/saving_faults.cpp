#include "core/saving_faults.h"
#include "core/application_constants.h"
#include "core/screen_popups.h"
#include "engine/object.h"
#include "engine/services.h"
#include "engine/text.h"

SavingFaults::SavingFaults(IApplicationActions& applicationActions) {
    applicationActions.onUpdate.add(this, &SavingFaults::update);
}

void SavingFaults::update(float) {
    Files& files = engine().files;
    for (const Files::Fault& fault : files.takeFaults()) {
        engine().log.error(concat("can't write [", fault.path, "]: ", fault.reason));
        const bool isOfPlayer = !fault.path.starts_with(files.cacheFolder);
        if (isOfPlayer && warning == Warning::NONE) warning = Warning::DUE;
    }
    const bool isMoment = warning == Warning::DUE && scene::name() != ApplicationConstants::LOBBY_SCENE_KEY; // it goes by itself
    auto* popups = isMoment ? scene::first<IScreenPopups>() : nullptr;
    if (!popups) return;
    warning = Warning::GIVEN;
    popups->showErrorPopup("Your progress can't be saved. Please make some room on this device.", nullptr);
}
