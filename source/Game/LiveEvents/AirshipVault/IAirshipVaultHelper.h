#pragma once

#include <cstdint>

namespace Tarrowby {

class IAirshipVaultHelper {
public:
    virtual ~IAirshipVaultHelper() = default;
    virtual bool DoesUserOwnVaultAirship() const = 0;
    virtual bool IsAirshipAvailable() const = 0;
    // Negative where there is no limit.
    virtual int32_t MaxPopupShown() const = 0;
    virtual int32_t NumShown() const = 0;
};

}
