#pragma once

#include <cstdint>

// What marks the strategies of rewards that are shown in a way of their own.
namespace Tarrowby {

// Its quantity counts the minutes for which something is free.
class ITimedReward {
public:
    virtual ~ITimedReward() = default;
    // From which on it may be granted.
    virtual int32_t MinLevel() const = 0;
};

class IAirshipPastryPassReward {
public:
    virtual ~IAirshipPastryPassReward() = default;
};

}
