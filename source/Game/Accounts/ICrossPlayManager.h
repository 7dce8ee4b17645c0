#pragma once

#include <cstdint>

namespace Tarrowby {

// Reports to the achievements and leaderboards of the phone's game platform.
class ICrossPlayManager {
public:
    virtual ~ICrossPlayManager() = default;
    virtual void UseCoins(int32_t amount) = 0;
    virtual void ChangeAirships() = 0;
    virtual void SendLife() = 0;
    virtual void TransitionToRainbowRun() = 0;
    virtual void GetLastDailyRewardOfTheWeek() {}
    virtual void LeaderboardFirstPlace() {}
    virtual void ActivateSRC() {}
};

}
