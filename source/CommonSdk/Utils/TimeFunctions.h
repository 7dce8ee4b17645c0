#pragma once

#include "Foundation/Time.h"

#include <memory>
#include <optional>

namespace Kelvane::CommonSdk {

// The clock of the client libraries, in milliseconds since the Unix epoch.
class ITimeFunctions {
public:
    virtual ~ITimeFunctions() = default;
    virtual int64_t CurrentTimeMillis() const = 0;
    virtual uint64_t CurrentTimeMillisUnsigned() const = 0;
    virtual std::optional<int32_t> TimeZoneOffsetSeconds() const = 0;
};

class TimeFunctions : public ITimeFunctions {
public:
    explicit TimeFunctions(std::optional<TimeSpan> tzOffset = std::nullopt) : tzOffset(tzOffset) {}
    // The shared object for callers that need no time zone offset.
    static const std::shared_ptr<const TimeFunctions> &Instance();

    int64_t CurrentTimeMillis() const override;
    uint64_t CurrentTimeMillisUnsigned() const override;
    // The configured offset, not the machine's.
    std::optional<int32_t> TimeZoneOffsetSeconds() const override;

    // In UTC. Times outside the years 1 to 9999 are errors.
    static DateTime EpochMillisToDateTime(int64_t milliseconds);
    static DateTime EpochMillisToDateTime(uint64_t milliseconds);
    // The milliseconds since the epoch, without a sign: a time before the epoch gives a huge number.
    static uint64_t EpochMillisUnsigned(const DateTime &time) {
        const DateTime utc = time.Kind() == DateTimeKind::Local ? time.ToUtc() : time;
        return uint64_t((utc - DateTime::FromUnixMilliseconds(0)).Ticks()) / TimeSpan::TicksPerMillisecond;
    }

private:
    std::optional<TimeSpan> tzOffset;
};

}
