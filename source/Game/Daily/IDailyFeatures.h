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

class IDailySpinnerManager {
public:
    virtual ~IDailySpinnerManager() = default;
    virtual bool SpinnerEnabled() const = 0;
    virtual bool IsValid() const = 0;
    virtual int32_t DailySpins() const = 0;
};

class IDailySpinnerV2Manager {
public:
    virtual ~IDailySpinnerV2Manager() = default;
    // At all, and for this player.
    virtual bool ConfigEnabled() const = 0;
    virtual bool Enabled() const = 0;
    virtual bool FreeSpinAvailable() const = 0;
    virtual bool CanShowFTUE() const = 0;
    // No further spin can be had for an advert.
    virtual bool RespinLimitHit() const { return false; }
};

}
