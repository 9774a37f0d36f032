// A console and the frame rate, above every scene. They begin hidden.
#pragma once

#include "engine/services.h"
#include "engine/widgets.h"

#include <deque>

class LogConsole : public Component { // keeps what the game has logged lately
public:
    static void describe(Description<LogConsole>& d);
    Ref<Object> window;
    Ref<Text> shownLog; // scrolls
    void showHide();
    void show(std::string filter); // "Log", "Warnings", "Errors" or "All Log"

protected:
    void created() override;
    void enabled() override;
    void disabled() override;
    void update(float) override;

private:
    void handleLog(LogLevel level, std::string_view message);

    struct Entry {
        LogLevel level;
        std::string message;
    };
    static constexpr std::size_t LOG_COUNT = 50;
    std::deque<Entry> logs;
    std::string currentLogState = "Log";
    bool isChanged = false;
};

class FPSView : public Component {
public:
    static void describe(Description<FPSView>& d);
    Ref<Text> label;
    void showHide() { label->object().setActive(!label->object().isActiveItself()); }

protected:
    void enabled() override;
    void update(float) override;

private:
    double deltaTime = 0, last = 0; // seconds
};
