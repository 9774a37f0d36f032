/*
 * Gathers the settings afresh at each call, so a changed switch shows in the next record and not
 * in one already held.
 */
#include "board/refill/algorithm_data.h"

#include "core/app_services.h"
#include "core/application_constants.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/services.h"
#include "engine/text.h"

GFF_AlgorithmDataVO GameFieldCommonMethods::getAlgorithmData() {
    GFF_AlgorithmDataVO data;
    data.config = service<IConfigProvider>().getConfig<RtbaConfig>();
    // Outside the local environment the log flag stays off. Letter case does not matter: "True"
    // turns it on.
    if (ApplicationConstants::ENV == Environment::LOCAL)
        data.enableDisableLogsFlag = lowerCase(engine().preferences.text("AlgorithmLogsEnabled").value_or("")) == "true";
    // Without a player the default holds, and help stays on.
    if (const PlayerData* player = service<IPlayerPersistenceManager>().player()) data.rtbaEnable = player->settings.rtba;
    return data;
}
