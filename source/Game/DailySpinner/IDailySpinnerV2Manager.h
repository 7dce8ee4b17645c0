#pragma once

#include <cstdint>

namespace Tarrowby {

// The daily wheel, as other features know it. DailySpinnerV2Changed is sent whenever an answer of this interface may
// have changed, and DailySpinnerConsumeSpin at each spin.
class IDailySpinnerV2Manager {
public:
    virtual ~IDailySpinnerV2Manager() = default;
    // ConfigEnabled tells whether the configuration has the wheel switched on, Enabled whether the player can use it
    // now.
    virtual bool ConfigEnabled() const = 0;
    virtual bool Enabled() const = 0;
    virtual int32_t UnlockLevel() const = 0;
    virtual bool FreeSpinAvailable() const = 0;
    // 0 when there is a free spin.
    virtual int64_t SecondsUntilNextFreeSpin() const = 0;
    // Whether the player is to be introduced to the wheel.
    virtual bool CanShowFTUE() const = 0;
    // True if no further spin can be had for an advert.
    virtual bool RespinLimitHit() const = 0;
};

}
