#pragma once

#include "Foundation/Time.h"

namespace Norvex {

// The servers' time as seconds or milliseconds since 1970, in UTC or as shown by a local clock.
class DateTimeUtil {
public:
    static int64_t GetUnixTime() { return GetUnixTimeInMilliseconds() / 1000; }
    static int64_t GetUnixTimeInMilliseconds() { return ServersTime::Now().UnixMilliseconds(); }
    static TimeSpan GetUnixTimeSpan() { return ServersTime::Now() - Epoch(); }

    // Takes the time as if it were UTC, whatever its time zone.
    static int64_t GetUnixTimeOf(const DateTime &time) { return SecondsOf(time - Epoch()); }
    static DateTime GetDateTimeOf(int64_t unixSeconds) { return Epoch() + TimeSpan::FromSeconds(unixSeconds); }

    static int64_t LocalTimestampSeconds() { return GetUnixTimeOf(LocalNow()); }
    static int64_t LocalTimestampMilliseconds() { return MillisecondsOf(LocalNow() - Epoch()); }
    // The start of today by the local clock.
    static int64_t GetUnixLocalTodayTime() { return GetUnixTimeOf(LocalNow().Date()); }

    // Converts local time to Unix time, but always with the time zone's offset of 1970.
    static int64_t LocalTotalSeconds(const DateTime &time) { return SecondsOf(time - Epoch().ToLocal()); }
    static int64_t LocalTotalMilliseconds(const DateTime &time) { return MillisecondsOf(time - Epoch().ToLocal()); }

private:
    static DateTime LocalNow() { return ServersTime::Now().ToLocal(); }
    static DateTime Epoch() { return DateTime(DateTime::UnixEpochTicks); }
    static int64_t SecondsOf(TimeSpan span) { return span.Ticks() / TimeSpan::TicksPerSecond; }
    static int64_t MillisecondsOf(TimeSpan span) { return span.Ticks() / TimeSpan::TicksPerMillisecond; }
};

}
