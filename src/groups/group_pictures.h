// Nobody chooses them: they follow from a group's number and a member's place.
#pragma once

#include "engine/resources.h"
#include "engine/text.h"

namespace groups {
inline const Picture* emblemOf(int groupId) {
    constexpr int EMBLEMS = 8;
    return resources::picture(concat("View/Textures/UI/group_emblem_", (groupId % EMBLEMS + EMBLEMS) % EMBLEMS + 1));
}
inline const Picture* portraitOf(int place) {
    constexpr int PORTRAITS = 4;
    return resources::picture(concat("View/Textures/UI/player_", place % PORTRAITS + 1));
}
}
