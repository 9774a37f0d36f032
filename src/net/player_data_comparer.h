#pragma once

class PlayerData;

namespace PlayerDataComparer {
// Whether the two count as the same progress. Stars and lives alone make no difference, an absent profile always does.
bool compare(const PlayerData* playerData1, const PlayerData* playerData2);
}
