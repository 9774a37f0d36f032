// What the server's refusals mean to the player.
#pragma once

#include "core/status_code.h"

#include <string>
#include <string_view>

namespace groups {

constexpr std::string_view GONE = "This group no longer exists.";

// False when the server has refused: then the player is told why. Some refusals mean something else to each command.
bool isGranted(ClientServerAPICodes::StatusCode status, std::string_view ifNotFound = GONE,
               std::string_view ifDenied = "Only the owner of the group can do that.");

void tellOfFailure(); // when no answer came

// For what members do in their own group: one who was removed from it meanwhile sees the page anew.
bool isGrantedToMember(ClientServerAPICodes::StatusCode status);

}
