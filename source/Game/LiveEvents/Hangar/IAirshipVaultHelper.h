#pragma once

#include "Foundation/Signal.h"

#include <cstdint>
#include <string>

namespace Tarrowby {

// A time-limited offer of one airship.
class IAirshipVaultHelper {
public:
    // Raised when the sale is over, also if the player has bought the airship.
    Signal<IAirshipVaultHelper> AirshipVaultEnded;

    virtual ~IAirshipVaultHelper() = default;
    virtual bool DoesUserOwnVaultAirship() const = 0;
    virtual bool IsAirshipAvailable() const = 0;
    // The key of the airship that is for sale; empty without one.
    virtual std::string AirshipKey() const = 0;
    // The key of the airship that is for sale; empty without one, or if the player owns it.
    std::string AvailableAirshipKey() const { return IsAirshipAvailable() ? AirshipKey() : ""; }
    // The price with its discount; 0 without a sale.
    virtual int32_t GetFinalCostInCoins() const = 0;
    // Buys the airship, and tells the callback whether that has worked.
    virtual void Purchase(const Delegate<void(bool)> &onComplete) = 0;
    // In seconds; 0 without a sale.
    virtual int64_t TimeLeft() const = 0;
    virtual bool IsOnLowTime() const = 0;
    // Negative if there is no limit.
    virtual int32_t MaxPopupShown() const = 0;
    virtual int32_t NumShown() const = 0;

protected:
    void RaiseAirshipVaultEnded() { AirshipVaultEnded.Raise(); }
};

}
