#pragma once

#include <cstdint>

namespace Tarrowby {

// What others ask the daily wheel. On the bus, DailySpinnerV2Changed tells that any answer may be another now, and
// DailySpinnerConsumeSpin of each spin.
class IDailySpinnerV2Manager {
public:
    virtual ~IDailySpinnerV2Manager() = default;
    // At all, and for this player at this moment.
    virtual bool ConfigEnabled() const = 0;
    virtual bool Enabled() const = 0;
    // From which level on.
    virtual int32_t UnlockLevel() const = 0;
    virtual bool FreeSpinAvailable() const = 0;
    // 0 when there is one.
    virtual int64_t SecondsUntilNextFreeSpin() const = 0;
    // He is to be introduced to it.
    virtual bool CanShowFTUE() const = 0;
    // No further spin can be had for an advert.
    virtual bool RespinLimitHit() const = 0;
};

}
