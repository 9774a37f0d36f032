// The game, started without a window: what lies around the levels can be entered.
#pragma once

#include "app/registration.h"
#include "core/player_data.h"
#include "core/profile_services.h"
#include "core/session.h"
#include "engine/headless.h"

#include <gtest/gtest.h>

inline constexpr float FRAME = 1 / 30.f;

class StartedGame : public testing::Test {
protected:
    void SetUp() override { start(); } // the constructor of a fixture prepares the machine
    void TearDown() override { GameSession::destroyInstance(); }
    void start() {
        registerGame();
        GameSession::createInstance();
        wait(.5f);
    }

    void wait(float seconds) { app.run(seconds, FRAME); }
    void enter(std::string scene, float seconds = 1) {
        scene::load(std::move(scene));
        wait(seconds);
    }
    static PlayerData& player() { return *service<IPlayerPersistenceManager>().player(); }
    static int coins() { return GameSession::Instance()->GetCoins(); }

    HeadlessApp app;
};
