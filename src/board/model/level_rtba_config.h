#pragma once

struct LevelRtbaConfig { // help for players who lost: per loss up to loseAtt of them, then per further loss
    int loseRtba = 6, loseAtt = 1, extraB = 11;
    bool operator==(const LevelRtbaConfig&) const = default;
    template <class J> void json(J& j) { j("loseRtba", loseRtba), j("loseAtt", loseAtt), j("extraB", extraB); }
};
