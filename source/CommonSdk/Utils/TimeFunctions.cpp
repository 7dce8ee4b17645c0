#include "CommonSdk/Utils/TimeFunctions.h"

#include <algorithm>
#include <limits>

namespace Kelvane::CommonSdk {

const std::shared_ptr<const TimeFunctions> &TimeFunctions::Instance() {
    static const std::shared_ptr<const TimeFunctions> instance = std::make_shared<TimeFunctions>();
    return instance;
}

int64_t TimeFunctions::CurrentTimeMillis() const { return Clock::Current().UnixMilliseconds(); }

uint64_t TimeFunctions::CurrentTimeMillisUnsigned() const {
    const int64_t ticks = DateTime::UtcNow().Ticks() - DateTime::UnixEpochTicks;
    return static_cast<uint64_t>(ticks) / TimeSpan::TicksPerMillisecond;
}

std::optional<int32_t> TimeFunctions::TimeZoneOffsetSeconds() const {
    if (!tzOffset)
        return std::nullopt;
    return static_cast<int32_t>(tzOffset->Ticks() / TimeSpan::TicksPerSecond);
}

DateTime TimeFunctions::EpochMillisToDateTime(int64_t milliseconds) {
    return DateTime::FromUnixMilliseconds(milliseconds);
}

DateTime TimeFunctions::EpochMillisToDateTime(uint64_t milliseconds) {
    constexpr uint64_t longest = std::numeric_limits<int64_t>::max();
    return DateTime::FromUnixMilliseconds(static_cast<int64_t>(std::min(milliseconds, longest)));
}

}
