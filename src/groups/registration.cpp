/*
 * Binds each popup of the groups to a component name, which is the same as its class name.
 */
#include "app/registration.h"

#include "engine/templates.h"
#include "groups/group_popups.h"

void registerGroups() {
    registerComponent<PlayerNamePopup>("PlayerNamePopup");
    registerComponent<GroupSearchDetailsPopup>("GroupSearchDetailsPopup");
    registerComponent<GroupConfirmationPopup>("GroupConfirmationPopup");
    registerComponent<GroupQuestPopup>("GroupQuestPopup");
    registerComponent<EditGroupPopup>("EditGroupPopup");
}
