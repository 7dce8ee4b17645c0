#pragma once

namespace Tarrowby {

class IDailyRewardService {
public:
    virtual ~IDailyRewardService() = default;
    virtual bool IsEnabledForUser() const = 0;
    virtual bool DidRewardForCurrentPeriod() const = 0;
};

class IDailySpinnerV2Manager {
public:
    virtual ~IDailySpinnerV2Manager() = default;
    virtual bool CanShowFTUE() const = 0;
};

}
