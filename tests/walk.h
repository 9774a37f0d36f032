// A player who sees the screen and presses what is on it, by its name.
#pragma once

#include "core/session.h"
#include "engine/text.h"
#include "finger.h"
#include "ui/popups/base_popup.h"
#include "ui/wallet/top_wallet_panel.h"

#include <gtest/gtest.h>

struct Walk {
    App& app;

    void wait(float seconds) const { app.run(seconds, 1 / 30.f); }
    static Object* find(std::string_view path) { // the foremost one that is shown; "Buy" also finds "Panel/Buy"
        Object* found = nullptr;
        const auto look = [&](auto&& self, Object& one, const std::string& above) -> void {
            const std::string here = concat(above, '/', one.name());
            if (one.isActive() && here.ends_with(concat('/', path))) found = &one;
            for (Object* child : one.children()) self(self, *child, here);
        };
        for (Object* top : scene::tops()) look(look, *top, "");
        return found;
    }
    void press(std::string_view button) const {
        const Object* found = find(button);
        ASSERT_TRUE(found) << button;
        tap(app, found->position());
        wait(1);
    }
    template <class T> static bool isOpen() {
        const T* popup = scene::first<T>();
        return popup && popup->isOpen();
    }
    static std::string wallet() { // what is shown of it; in capitals above popups
        const auto* bar = scene::first<TopWalletPanel>();
        std::string shown;
        const auto add = [&](const TopWalletButton& button, std::string_view below, std::string_view above) {
            if (button.isActive()) shown += button.get<Canvas>()->order > 3 ? above : below;
        };
        if (bar) add(*bar->coinsButton, "coins ", "COINS "), add(*bar->livesButton, "lives", "LIVES");
        return shown;
    }
    static int coins() { return GameSession::Instance()->GetCoins(); }
};
