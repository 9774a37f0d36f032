// What developers change in a level: its pieces, its moves, its end.
#pragma once

#include "board/model/types.h"
#include "ui/debug/entry_buttons.h"

class Cell;

class GameUI_ButtonsPanel : public DeveloperPanel { // leads to the others
public:
    static void describe(Description<GameUI_ButtonsPanel>& d);
    std::vector<Ref<Object>> panels;
    void open(int panel); // and closes itself
};

class GameUI_Debug : public Component { // the small button that opens them all, once there is a board
public:
    static void describe(Description<GameUI_Debug>& d);
    Ref<Object> showButton;
    Ref<GameUI_ButtonsPanel> buttonsPanel;
    void showDebug();
    void showHideButtons();
};

class GameUI_GemsDebugPanel : public DeveloperPanel { // while it is open, a tap on a cell gives its piece the chosen kind
public:
    static void describe(Description<GameUI_GemsDebugPanel>& d);
    Ref<Object> gemsPanel, bonusesPanel; // its two pages
    void changePanelClicked();
    void selectGem(GemColors selectedColor);
    void selectBonus(BonusTypes bonusType);

protected:
    void enabled() override;
    void disabled() override;

private:
    void changeEntity(Cell& touchedCell) const;
    EntityTypes type = EntityTypes::GEM;
    int subtype = 0; // 0: nothing is chosen
};

class GameUI_LevelDebugPanel : public DeveloperPanel {
public:
    static void describe(Description<GameUI_LevelDebugPanel>& d);
    void setSingleTurnLeft();
    void Winlevel();
};

class TestAnimationPanel : public Component { // special pieces anywhere on the board
public:
    static void describe(Description<TestAnimationPanel>& d);
    void addBonus(BonusTypes type);
    void addBombAndRocket();
    void sendGlidersToTwoTargets(); // all that start from now on

private:
    static void put(BonusTypes type);
};
