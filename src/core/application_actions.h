/*
 * Passes the engine's component callbacks on as the events of IApplicationActions, so that
 * services without a component can follow them.
 */
#pragma once

#include "core/app_services.h"
#include "engine/object.h"

class ApplicationActions : public Component, public IApplicationActions {
protected:
    void created() override { onStart(); }
    void update(float seconds) override { onUpdate(seconds); }
    void paused(bool isPause) override { isPause ? onPause() : onResume(); }
};
