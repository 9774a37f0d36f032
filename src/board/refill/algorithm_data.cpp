#include "board/refill/algorithm_data.h"

#include "core/app_services.h"
#include "core/application_constants.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/services.h"

#include <algorithm>

namespace {
bool isTrue(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text == "true";
}
}

GFF_AlgorithmDataVO GameFieldCommonMethods::getAlgorithmData() {
    GFF_AlgorithmDataVO data;
    data.config = service<IConfigProvider>().getConfig<RtbaConfig>();
    if (ApplicationConstants::ENV == Environment::LOCAL)
        data.enableDisableLogsFlag = isTrue(engine().preferences.text("AlgorithmLogsEnabled").value_or(""));
    if (const PlayerData* player = service<IPlayerPersistenceManager>().player()) data.rtbaEnable = player->settings.rtba;
    return data;
}
