#pragma once

#include <cstdint>
#include <string>

namespace Tarrowby {

class IAirshipVaultHelper {
public:
    virtual ~IAirshipVaultHelper() = default;
    virtual bool DoesUserOwnVaultAirship() const = 0;
    virtual bool IsAirshipAvailable() const = 0;
    // Of the one that is for sale; empty without one.
    virtual std::string AirshipKey() const = 0;
    // In seconds; 0 without a sale.
    virtual int64_t TimeLeft() const = 0;
    virtual bool IsOnLowTime() const = 0;
    // Negative where there is no limit.
    virtual int32_t MaxPopupShown() const = 0;
    virtual int32_t NumShown() const = 0;
};

}
