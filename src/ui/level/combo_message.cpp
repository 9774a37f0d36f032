/*
 * Shows a picture and plays a sound for many matches in a row, both chosen by the group that the
 * number falls into. A number without a group leaves the screen as it is.
 */
#include "ui/level/combo_message.h"

#include "core/sound_manager.h"
#include "engine/resources.h"
#include "engine/templates.h"

#include <algorithm>

namespace {
constexpr std::array LEAST_MATCHES{3, 5, 7, 9, 12}; // of each group
constexpr int MOST_MATCHES = 1000;
}

void ComboMessage::describe(Description<ComboMessage>& d) {
    d.fields<&ComboMessage::imageToShow>().operations<&ComboMessage::stopShowCombo>();
}

int ComboMessage::getCorrespondingComboGroup(int matchesInARow) {
    if (matchesInARow > MOST_MATCHES) return 0;
    // Counts the thresholds that are not above the number: 2 gives 0, 3 and 4 give 1, 8 gives 3,
    // and 12 up to 1000 give 5.
    return static_cast<int>(std::ranges::upper_bound(LEAST_MATCHES, matchesInARow) - LEAST_MATCHES.begin());
}

void ComboMessage::show(int matchesInARow, float gameFieldCenter) {
    const int group = getCorrespondingComboGroup(matchesInARow);
    if (!group) return;
    object().setActive(false); // a new message begins anew
    const Vec3 place = object().position();
    object().setPosition({gameFieldCenter, place.y, place.z});
    imageToShow->picture = resources::picture("View/Textures/UI/Combos/combos_" + std::to_string(group));
    object().setActive(true);
    SoundManager::play(static_cast<ComboSoundKeys>(group - 1));
}

void ComboMessage::stopShowCombo() { object().setActive(false); }
