#pragma once

#include <cstdint>

namespace Tarrowby {

class IDailyRewardService {
public:
    virtual ~IDailyRewardService() = default;
    virtual bool IsEnabledForUser() const = 0;
    virtual bool DidRewardForCurrentPeriod() const = 0;
};

class IDailyRewardConfig {
public:
    virtual ~IDailyRewardConfig() = default;
    virtual bool BypassConnectionValidation() const = 0;
};

class IDailySpinnerConfig {
public:
    virtual ~IDailySpinnerConfig() = default;
    virtual bool Enabled() const = 0;
    virtual int32_t MinimumLevel() const = 0;
};

class IDailySpinnerV2Manager {
public:
    virtual ~IDailySpinnerV2Manager() = default;
    virtual bool CanShowFTUE() const = 0;
};

}
