/*
 * Declares three yes-or-no questions about the daily reward, which a derived class has to answer.
 */
#pragma once

#include <cstdint>

namespace Tarrowby {

class IDailyRewardService {
public:
    virtual ~IDailyRewardService() = default;
    virtual bool IsEnabledForUser() const = 0;
    virtual bool CanClaimReward() const = 0;
    virtual bool DidRewardForCurrentPeriod() const = 0;
};

}
