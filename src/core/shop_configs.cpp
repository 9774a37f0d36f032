/*
 * Returns a product id by system family; unknown systems get a static empty string, so the
 * reference stays valid.
 */
#include "core/shop_configs.h"
#include "engine/services.h"

const std::string& StoreIds::here() const {
    static const std::string NONE;
    const std::string& system = engine().device.systemFamily;
    if (system == "iOS") return apple;
    if (system == "Android") return google;
    return system == "Linux" || system == "Windows" || system == "MacOSX" ? editor : NONE;
}
