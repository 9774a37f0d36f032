// The ways to the developers' panels. Players' builds have none.
#pragma once

#include "engine/object.h"

struct DeveloperAccess {
    static inline bool isOpen = false; // by the build's environment; set when the game registers its components
};

class ShowDebugPanelButton : public Component { // goes when it has no business here, at each showing
protected:
    void enabled() override;
};

class DebugPanelButton : public Component { // beside it
public:
    static void describe(Description<DebugPanelButton>& d);
    Ref<Object> debugPanel;
    void onButtonClicked(); // opens it, or closes it

protected:
    void started() override;
};

class DeveloperPanel : public Component { // that closes itself
public:
    static void describe(Description<DeveloperPanel>& d);
    void onBackClicked();
};
