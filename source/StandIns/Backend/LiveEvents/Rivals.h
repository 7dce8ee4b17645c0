#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// Made-up opponents, whose profiles the profile service knows.
class Rivals : public Service {
public:
    explicit Rivals(Frame &frame) : Service(frame) {}

    // So many different ones or fewer, without that player.
    std::vector<std::string> Draw(size_t count, std::string_view player);
    // Never falls, and is the same whenever it is asked for. The share of the time that has passed goes from 0 to 1,
    // and the seed tells who scores where.
    static int32_t ScoreAfter(double share, int32_t highest, const Value &seed);
};

}
