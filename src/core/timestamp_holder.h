#pragma once

#include "core/app_services.h"
#include "engine/ref.h"

// Begins with the time stamp of the built-in levels while there is no file.
class TimestampHolder : public ITimestampHolder, public Tracked {
public:
    TimestampHolder(IApplicationActions& applicationActions, std::string fullFilename, const IFileEncryption& fileSecurity);
    void save() override;

private:
    void load();

    std::string filename;
    const IFileEncryption& fileSecurity;
};
