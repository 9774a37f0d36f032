/*
 * Translates the server's status codes into a yes or no for the caller and a message for the
 * player. A success passes silently; other codes open a message, a general one if they have no
 * text of their own. For members, a group that is not found also closes popups and reloads the
 * group.
 */
#include "groups/group_refusals.h"

#include "groups/group_confirmation.h"
#include "groups/group_requests.h"

namespace groups {

bool isGranted(StatusCode status, std::string_view ifNotFound, std::string_view ifDenied) {
    const auto refuse = [](std::string_view why) {
        GroupConfirmationContext::tell("Groups", std::string(why));
        return false;
    };
    switch (status) {
    case StatusCode::SUCCESS: return true;
    case StatusCode::USER_IS_ALREADY_A_MEMBER_OF_THE_GROUP: return refuse("You are in a group already.");
    case StatusCode::PERMISSION_DENIED: return refuse(ifDenied);
    case StatusCode::GROUP_NOT_FOUND: return refuse(ifNotFound);
    case StatusCode::LIVES_ALREADY_ASKED: return refuse("You have asked for lives already.");
    case StatusCode::LIVES_CAN_NOT_BE_SENT: return refuse("This life can't be sent now.");
    case StatusCode::GROUP_MEMBERS_LIMIT_REACHED: return refuse("This group is full.");
    case StatusCode::REWARD_IS_NOT_AVAILABLE: return refuse("There is no gift to claim now.");
    default: tellOfFailure(); return false;
    }
}

void tellOfFailure() { GroupConfirmationContext::tell("Groups", "That didn't work.\nPlease try again later."); }

bool isGrantedToMember(StatusCode status) {
    // This comes on top of the message: the status still goes through isGranted, which returns
    // false here.
    if (status == StatusCode::GROUP_NOT_FOUND) {
        for (const std::string_view command : {"hideEditGroupPopup", "hideGroupQuestPopup"}) run(command);
        reloadUserGroup();
    }
    return isGranted(status, "You are no longer in this group.");
}

}
