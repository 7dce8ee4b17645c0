#pragma once

namespace Tarrowby {

// What others may do to the streak of the daily reward. Its service is one.
class IDailyRewardStreak {
public:
    virtual ~IDailyRewardStreak() = default;
    // As if the player had come yesterday.
    virtual void ContinueStreak() = 0;
};

}
