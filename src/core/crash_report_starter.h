#pragma once

#include "core/build_settings.h"
#include "engine/object.h"
#include "engine/services.h"

class CrashReportStarter : public Component { // on the first scene
public:
    void init(int /*userID*/) {
        engine().crashReports.start(Env::CRASH_REPORT_PROJECT, "", "");
    } // nobody learns who the player is
};
