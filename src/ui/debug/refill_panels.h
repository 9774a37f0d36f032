// Watch how the refill judges the level and the player.
#pragma once

#include "engine/widgets.h"

struct GFF_RTBA_EventsData;
struct GFF_TargetsPerMoveData;

class TestDebugPanelSwitcher : public Component { // shows one page after the other
public:
    static void describe(Description<TestDebugPanelSwitcher>& d);
    std::vector<Ref<Object>> pages;
    void SwitchPanels() { changeDebugPanel((current + 1) % pages.size()); }

protected:
    void started() override { changeDebugPanel(1); }

private:
    void changeDebugPanel(std::size_t page);
    std::size_t current = 0;
};

class TestAlgorithmPanel : public Component { // what cells and combinations are worth; play doesn't read what is saved here
public:
    static void describe(Description<TestAlgorithmPanel>& d);
    std::vector<Ref<InputField>> fields; // in the order of the table in the .cpp
    void OnSaveClicked();

protected:
    void created() override;
    void enabled() override;

private:
    void editEnded(std::size_t field, const std::string& text);
    std::vector<float> worths;
};

class TestAlgoMovesAndTargets : public Component { // after each move
public:
    static void describe(Description<TestAlgoMovesAndTargets>& d);
    Ref<Text> currentTargetsAccomplishment, currentMovesAccomplishment, desiredTarhetsValue, currentCellWorthClamped,
        currentCellWorthInitial;

protected:
    void enabled() override;
    void disabled() override;

private:
    void onTurnDataReady(const GFF_TargetsPerMoveData& data);
};

class TestLevelAndPlayerDataPanel : public Component { // what the help goes by
public:
    static void describe(Description<TestLevelAndPlayerDataPanel>& d);
    Ref<Text> currLevelId, currLevelAttempts, currLevelCoinsSpent, dateOfCurrLevelStart, isPlayerPurchasing,
        dateOfLastInAppPurchase;

protected:
    void enabled() override;
    void disabled() override;

private:
    void onLevelOrPlayerDataChanged(const GFF_RTBA_EventsData& data);
};

class EnableDisableAlgorithmLogs : public Component { // until the next refill, which asks the settings again
public:
    static void describe(Description<EnableDisableAlgorithmLogs>& d);
    Ref<Text> buttonText;
    void changeState();

protected:
    void enabled() override;
    void disabled() override;

private:
    void setState();
    void setTextByState();
};
