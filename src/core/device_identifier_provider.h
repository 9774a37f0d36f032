#pragma once

#include "core/app_services.h"

class DeviceIdentifierProvider : public IDeviceIdentifierProvider {
public:
    std::string getDeviceId() override; // the one stored first: it outlives a reinstallation where the key store does

private:
    std::string id; // asked for once: a key store that fails later must not make the player somebody else
};
