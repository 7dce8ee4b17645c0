#pragma once

namespace Norvex {
class IRewardSource;
}

namespace Tarrowby {

// Keeps the rewards that have been granted until popups have shown them.
class IRewardFlowManager {
public:
    virtual ~IRewardFlowManager() = default;

    // The player keeps them, but is not told.
    virtual void RemoveRewards(const Norvex::IRewardSource &source) = 0;
};

}
