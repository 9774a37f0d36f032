// What the game's server says about a command.
#pragma once

#include <array>
#include <cstddef>
#include <string_view>

namespace ClientServerAPICodes {

// nameOf uses each value as an index into a list of its own, so a status that is added or moved
// here must be added or moved there as well. The values run without gaps from 0 for SUCCESS to 20
// for REWARD_IS_NOT_AVAILABLE.
enum class StatusCode {
    SUCCESS,
    USER_NOT_FOUND,
    DATA_NOT_FOUND,
    INVALID_DATA,
    ACCOUNTS_CONFLICT,
    PAYMENT_FAIL,
    SERVICE_UNAVAILABLE,
    TIMEOUT,
    MANDATORY_UPDATE,
    CONFIG_NOT_FOUND,
    CONFIG_VERSION_CONFLICT,
    USER_IS_ALREADY_A_MEMBER_OF_THE_GROUP,
    PERMISSION_DENIED,
    GROUP_NOT_FOUND,
    LIVES_ALREADY_ASKED,
    INBOX_NOT_FOUND,
    RESET_USER,
    UPLOAD_FAIL,
    LIVES_CAN_NOT_BE_SENT,
    GROUP_MEMBERS_LIMIT_REACHED,
    REWARD_IS_NOT_AVAILABLE
};

constexpr std::string_view nameOf(StatusCode status) {
    // The size is written out: a 22nd name would not compile, while a missing one would leave an
    // empty view at the end and shift the names behind the gap.
    constexpr std::array<std::string_view, 21> NAMES{"SUCCESS",
                                                     "USER_NOT_FOUND",
                                                     "DATA_NOT_FOUND",
                                                     "INVALID_DATA",
                                                     "ACCOUNTS_CONFLICT",
                                                     "PAYMENT_FAIL",
                                                     "SERVICE_UNAVAILABLE",
                                                     "TIMEOUT",
                                                     "MANDATORY_UPDATE",
                                                     "CONFIG_NOT_FOUND",
                                                     "CONFIG_VERSION_CONFLICT",
                                                     "USER_IS_ALREADY_A_MEMBER_OF_THE_GROUP",
                                                     "PERMISSION_DENIED",
                                                     "GROUP_NOT_FOUND",
                                                     "LIVES_ALREADY_ASKED",
                                                     "INBOX_NOT_FOUND",
                                                     "RESET_USER",
                                                     "UPLOAD_FAIL",
                                                     "LIVES_CAN_NOT_BE_SENT",
                                                     "GROUP_MEMBERS_LIMIT_REACHED",
                                                     "REWARD_IS_NOT_AVAILABLE"};
    // Unsigned, so that a negative number becomes a huge one and the single comparison below
    // covers both ends: TIMEOUT gives 7 and its name, while 21 or -1, cast to a status, give the
    // fallback text.
    const auto index = static_cast<std::size_t>(status);
    return index < NAMES.size() ? NAMES[index] : "an unknown status";
}

}
