// The popups of groups show what is bound to them.
#pragma once

#include "ui/popups/base_popup.h"

class PlayerNamePopup : public BasePopup {};
class GroupSearchDetailsPopup : public BasePopup {};
class GroupConfirmationPopup : public BasePopup {};
class GroupQuestPopup : public BasePopup {};

class EditGroupPopup : public BasePopup { // begins with the texts as they are
protected:
    void enabled() override;
    void playAppearanceSoundEffect() override {}
};
