// For tests: an app without picture and sound whose services are scripted.
//     HeadlessApp app;
//     app.run(1.5f);
//     EXPECT_TRUE(app.log.has("..."));
#pragma once

#include "app.h"
#include "scripted.h"

struct HeadlessApp : ScriptedServices, App {
    explicit HeadlessApp(const Setup& setup = {}) : App(services(), setup) {}
};
