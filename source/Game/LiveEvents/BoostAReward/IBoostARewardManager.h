#pragma once

namespace Tarrowby {

// Lets the use of a booster count for a live event.
class IBoostARewardManager {
public:
    virtual ~IBoostARewardManager() = default;

    virtual bool CanShowTutorial() = 0;
};

}
