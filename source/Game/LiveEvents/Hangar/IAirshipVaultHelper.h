#pragma once

#include "Foundation/Signal.h"

#include <cstdint>
#include <string>

namespace Tarrowby {

// The sale of one airship for a while.
class IAirshipVaultHelper {
public:
    // The sale is over, also because the player has bought it.
    Signal<IAirshipVaultHelper> AirshipVaultEnded;

    virtual ~IAirshipVaultHelper() = default;
    virtual bool DoesUserOwnVaultAirship() const = 0;
    virtual bool IsAirshipAvailable() const = 0;
    // Of the one that is for sale; empty without one.
    virtual std::string AirshipKey() const = 0;
    // The same, but empty once the player owns it.
    std::string AvailableAirshipKey() const { return IsAirshipAvailable() ? AirshipKey() : ""; }
    // With its discount; 0 without a sale.
    virtual int32_t GetFinalCostInCoins() const = 0;
    // Tells whether the player has bought it.
    virtual void Purchase(const Delegate<void(bool)> &onComplete) = 0;
    // In seconds; 0 without a sale.
    virtual int64_t TimeLeft() const = 0;
    virtual bool IsOnLowTime() const = 0;
    // Negative where there is no limit.
    virtual int32_t MaxPopupShown() const = 0;
    virtual int32_t NumShown() const = 0;

protected:
    void RaiseAirshipVaultEnded() { AirshipVaultEnded.Raise(); }
};

}
