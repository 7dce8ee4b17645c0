#pragma once

#include <cstdint>

namespace Tarrowby {

// The scores that the tracker of the rainbow run keeps, for whoever sets them right.
class IRainbowRunScores {
public:
    virtual ~IRainbowRunScores() = default;
    virtual void SetCurrentScore(int32_t score) = 0;
    virtual void SetAllTimeHighScore(int32_t score) = 0;
    // The newest of those that it has, if it keeps any.
    virtual void CSForceWeeklyHighScore(int32_t score) = 0;
};

}
