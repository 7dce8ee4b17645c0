#pragma once

#include <cstdint>

namespace Tarrowby {

// How much the player has played lately.
class ISessionCounts {
public:
    virtual ~ISessionCounts() = default;
    // Starts of the app today, this one included.
    virtual int32_t SessionsPerDay() const = 0;
    // The number of levels that were loaded since the app was started.
    virtual int32_t RoundsPerSession() const = 0;
};

}
