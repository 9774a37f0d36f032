// What developers change in the player's progress, in a level and on the map.
#pragma once

#include "ui/debug/entry_buttons.h"

#include <optional>

class ConfirmDebugPanel : public DeveloperPanel {
public:
    static void describe(Description<ConfirmDebugPanel>& d);
    Event<void(bool isYes)> answer;
    void onYesClicked() { close(true); }
    void onNoClicked() { close(false); }

private:
    void close(bool isYes);
};

class MapDebugPanel : public DeveloperPanel { // below it a panel that asks before anything is lost
public:
    static void describe(Description<MapDebugPanel>& d);
    Ref<ConfirmDebugPanel> confirmPanel;
    bool staysInScene = false; // when the rooms begin anew
    void addStars();
    void addCoins();
    void dropMatchGameProgress() { ask(Drop::PROGRESS); }
    void dropMetaProgress() { ask(Drop::META); }

protected:
    void enabled() override;
    void disabled() override;

private:
    enum class Drop { NOTHING, PROGRESS, META } drop = Drop::NOTHING;
    void ask(Drop what);
    void onAnswer(bool isYes);
};

class LevelChooser : public Component { // a field with a level, "12", or with its version, "12.3"
public:
    static void describe(Description<LevelChooser>& d);
    void OnInputLevelChanged(std::string text);
    void GoToLevel();
    void PrevLevelClicked();
    void NextLevelClicked();

private:
    int levelId = 1;
    std::optional<int> version; // none: the newest
};
