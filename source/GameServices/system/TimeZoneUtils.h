#pragma once

#include "Foundation/Time.h"

namespace gs::system {

// Time zones as the backend names them. The default zone is the device's, the default time is now. Times are in UTC.
class TimeZoneUtils {
public:
    // Returns the current name of the device's zone, such as "Eastern Daylight Time".
    static std::string GetTimeZone() { return Clock::Current().Zone().NameAt(DateTime::UtcNow()); }
    static bool IsObservingDTS() { return IsObservingDTS(DateTime::UtcNow(), Clock::Current().Zone()); }
    static bool IsObservingDTS(const DateTime &time, const TimeZone &timezone) {
        return timezone.IsDaylightSaving(time);
    }

    // An unknown zone counts as UTC.
    static TimeZone GetTimeZoneInfo(std::string_view timezone) { return TimeZone::Find(timezone).value_or(TimeZone()); }
    static TimeSpan GetTimeZoneOffset(std::string_view timezone) {
        return GetTimeZoneOffset(DateTime::UtcNow(), timezone);
    }
    static TimeSpan GetTimeZoneOffset(const DateTime &time, std::string_view timezone) {
        return GetTimeZoneInfo(timezone).OffsetAt(time);
    }
    static int64_t GetTimeZoneOffsetMs() {
        return int64_t(Clock::Current().Zone().OffsetAt(DateTime::UtcNow()).TotalMilliseconds());
    }
};

}
