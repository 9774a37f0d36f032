/*
 * Collects file faults at each update and logs them all. One outside the cache folder makes a
 * warning due, which waits in the warning field across updates until a lobby is free. It is then
 * given once in this object's life.
 */
#include "core/saving_faults.h"
#include "core/server_services.h"
#include "core/session.h"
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
        // Only NONE moves on to DUE, so faults after the warning are just logged.
        if (isOfPlayer && warning == Warning::NONE) warning = Warning::DUE;
    }
    if (warning != Warning::DUE) return;
    const auto* lobby = scene::first<ILobby>();
    if (!lobby || !lobby->isFree()) return; // in a level it would lie over the lesson
    warning = Warning::GIVEN;
    GameSession::Instance()->showErrorPopup("Your progress can't be saved. Please make some room on this device.");
}
