#pragma once

#include <algorithm>
#include <cstdint>

namespace Norvex {

class IEventModel;

// Something that ends, and tells when that is near: in its last quarter, but for a quarter of an hour at most.
class ILowTimeProvider {
public:
    virtual ~ILowTimeProvider() = default;
    virtual bool IsOnLowTime() const = 0;

    static ILowTimeProvider *GetProviderFromModel(IEventModel *model);

    static constexpr int64_t fifteenMinutesInMilliseconds = 900'000;

    // All in milliseconds.
    static int64_t LowTimeThreshold(int64_t total) { return std::min(fifteenMinutesInMilliseconds, total / 4); }
    static bool IsOnLowTime(int64_t timeLeft, int64_t total) { return timeLeft <= LowTimeThreshold(total); }
};

}
