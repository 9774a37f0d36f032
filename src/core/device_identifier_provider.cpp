/*
 * Gives the identifier from memory, else from the key store, else from the device, which is then
 * stored.
 */
#include "core/device_identifier_provider.h"
#include "engine/services.h"

namespace {
const std::string DEVICE_ID_KEY = "DeviceID";
}

std::string DeviceIdentifierProvider::getDeviceId() {
    if (id.empty()) id = engine().keyStore.read(DEVICE_ID_KEY);
    if (!id.empty()) return id;
    id = engine().device.id;
    engine().keyStore.write(DEVICE_ID_KEY, id);
    return id;
}
