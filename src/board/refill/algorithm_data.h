// The figures by which new pieces are chosen, as they stand at this moment.
#pragma once

#include "core/rtba_config.h"

#include <memory>

struct GFF_AlgorithmDataVO {
    std::shared_ptr<const RtbaConfig> config;
    bool enableDisableLogsFlag = false; // developers ask for the algorithm's log
    bool rtbaEnable = true;             // help follows the player's record
};

namespace GameFieldCommonMethods {
GFF_AlgorithmDataVO getAlgorithmData();
}
