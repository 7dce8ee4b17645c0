#pragma once

#include "Foundation/Time.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Norvex {

enum class TimePrecision : int32_t { Seconds, Minutes, Hours, Days };

// Translation keys for the units of time, and for texts such as "ended".
namespace TimeFormatTranslation {
inline constexpr std::string_view EXPIRED_TRANSLATION_KEY = "multiple_events_expired";
inline constexpr std::string_view DAYS_LEFT_TRANSLATION_KEY = "days_left_with_numbers";
inline constexpr std::string_view HOURS_LEFT_TRANSLATION_KEY = "hours_left";
inline constexpr std::string_view MINUTES_LEFT_TRANSLATION_KEY = "minutes_left";
inline constexpr std::string_view SECONDS_LEFT_TRANSLATION_KEY = "seconds_left";
inline constexpr std::string_view MINUTE_ABBREVIATION_TRANSLATION_KEY = "minute_abbreviation";
inline constexpr std::string_view DAY_ABBREVIATION_TRANSLATION_KEY = "day_abbreviation";
inline constexpr std::string_view HOUR_ABBREVIATION_TRANSLATION_KEY = "hour_abbreviation";
inline constexpr std::string_view MINUTE_NON_ABBREVIATION_TRANSLATION_KEY = "minute_non_abbreviation";
inline constexpr std::string_view HOUR_NON_ABBREVIATION_TRANSLATION_KEY = "hour_non_abbreviation";
inline constexpr std::string_view STD_DAY_ABBREVIATION = "dayAbbreviationES";
inline constexpr std::string_view STD_HOUR_ABBREVIATION = "hourAbbreviationES";
inline constexpr std::string_view STD_MINUNTE_ABBREVIATION = "minAbbreviationES";
inline constexpr std::string_view STD_SECOND_ABBREVIATION = "secAbbreviationES";
inline constexpr std::string_view STD_ENDED = "all_ended_allcaps";
inline constexpr std::string_view X_DAYS = "all_x_days";
inline constexpr std::string_view ONE_DAY = "all_1_day";
inline constexpr std::string_view UNDER_A_DAY = "all_under_1_day";
}

// Texts for countdowns, cooldowns and remaining times, in the player's language. All times are whole numbers of the
// unit in the function's name.
class TimeFormat {
public:
    static constexpr int64_t MinuteInSeconds = 60;
    static constexpr int64_t HourInSeconds = 3600;
    static constexpr int64_t HourInMinutes = 60;
    static constexpr int64_t DayInSeconds = 86400;
    static constexpr int64_t DayInHours = 24;
    static constexpr int64_t WeekInSeconds = 604800;

    // Whether a countdown with this time left is shown as ended. Until the servers' time is known, one second left
    // counts as ended, too: MillisecondsLeft never returns less then.
    static bool HasEnded(int64_t milliseconds);

    // Uses the largest unit with a count of at least 2: "47 hours left", "119 seconds left".
    static std::string MillisecondsToTimeLeftString(int64_t milliseconds);

    // A clock such as "25:01:02"; from two days on only the days left, and at the end a text for "expired".
    static std::string MillisecondsToHumanReadable(int64_t milliseconds, TimePrecision precision = TimePrecision::Days);
    static std::string SecondsToHumanReadable(int64_t seconds, TimePrecision precision = TimePrecision::Days);
    // The precision is the largest unit to show. Larger units are dropped, not converted: with Minutes, 65 minutes give
    // "05:00".
    static std::string FromTimeSpan(TimeSpan span, TimePrecision precision = TimePrecision::Days);
    static std::string FormattedTimeUnderDayCutoffFromMS(int64_t milliseconds, int32_t dayCutoff);

    // "3 days", "1 day", "under a day".
    static std::string MillisecondsToJustDays(int64_t milliseconds);

    // The two largest units, abbreviated: "1d 1h", "1m 30s". For durations, and for countdowns to a start.
    static std::string MillisecondsToStandardizedHumanReadable(int64_t milliseconds);
    static std::string SecondsToStandardizedHumanReadable(int64_t seconds) {
        return MillisecondsToStandardizedHumanReadable(seconds * 1000);
    }
    static std::string MinutesToStandardizedHumanReadable(int64_t minutes) {
        return MillisecondsToStandardizedHumanReadable(minutes * 60000);
    }
    // Like MillisecondsToStandardizedHumanReadable, but with a text for "ended" when the time is over.
    static std::string MillisecondsToStdHumanReadableWithEnded(int64_t milliseconds);
    static std::string SecondsToStdHumanReadableWithEnded(int64_t seconds) {
        return MillisecondsToStdHumanReadableWithEnded(seconds * 1000);
    }

    // A single unit: "59m", "24h", "1d". The functions with "Standardized" in their names have translation keys of
    // their own.
    static std::string MinsOrHoursToStandardizedHumanReadable(int64_t minutes);
    static std::string MinsOrHoursOrDaysToStandardizedHumanReadable(int64_t minutes);
    static std::string MinsOrHoursToHumanReadable(int64_t minutes);
    static std::string MinsOrHoursOrDaysToHumanReadable(int64_t minutes);

    // "30 min", "1h 1m", "2 hr".
    static std::string SecondsToHoursAndMinutesHumanReadable(int32_t seconds);
    // Up to an hour in minutes, "60 min", and then in whole hours, "1 hr".
    static std::string MinutesOrHoursTranslated(int64_t minutes);

    static float MillisecondsToSeconds(float milliseconds) { return milliseconds / 1000; }
    static float SecondsToMilliseconds(float seconds) { return seconds * 1000; }

    // The current Unix time in seconds. It stays the same within a frame, so that all countdowns of a frame agree.
    static int64_t NowCached();
    static void ClearNow();
};

}
