#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Made-up opponents, whose profiles the profile service knows.
class Rivals : public Service {
public:
    explicit Rivals(Frame &frame) : Service(frame) {}

    // Draws up to `count` different rivals, without that player.
    std::vector<std::string> Draw(size_t count, std::string_view player);
    // Returns a rival's score after this share of the time, from 0 to 1. It never falls, and the same seed always gives
    // the same scores.
    static int32_t ScoreAfter(double share, int32_t highest, const Value &seed);
};

}
