#pragma once

#include <algorithm>
#include <cstdint>

namespace Norvex {

class IEventModel;

// Tells when the end of something is near: in the last quarter of its time, but at most 15 minutes before the end.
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
