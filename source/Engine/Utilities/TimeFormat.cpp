/*
 * Turns remaining times and durations into translated text. Countdown functions first ask
 * HasEnded, which depends on whether the servers' time is known, and then pick units or a clock
 * layout; once the time is over, EndedText supplies the text. Other functions skip that check and
 * only choose units. Divisions are between integers, so remainders are dropped, not rounded. The
 * current time comes from a cache for the whole process that is refreshed once per frame.
 */
#include "Engine/Utilities/TimeFormat.h"

#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/EndedText.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Frames/FrameTime.h"

#include <optional>

namespace Norvex {

namespace {

using namespace TimeFormatTranslation;

constexpr int64_t minuteInMilliseconds = 60'000;
constexpr int64_t hourInMilliseconds = 60 * minuteInMilliseconds;
constexpr int64_t dayInMilliseconds = 24 * hourInMilliseconds;

template <typename... Arguments>
std::string Translate(std::string_view key, const Arguments &...arguments) {
    return Services::Translation()->Translate(key, arguments...);
}

// The unit follows the number without a space, so any space has to come from the translation.
std::string Amount(int64_t number, std::string_view unitKey) { return ToText(number) + Translate(unitKey); }

// The hours are passed separately because the span's own hours leave out full days. A caller can
// thus show 25:01:02 for a day, an hour, a minute and two seconds.
std::string ClockText(int64_t hours, TimeSpan span) {
    return Format("{0:D2}:{1:D2}:{2:D2}", hours, span.Minutes(), span.Seconds());
}

// The time is valid only for the stored frame and the stored state of the servers' time.
struct NowCache {
    int64_t now = 0;
    // Empty before the first read and after ClearNow. An empty value equals no frame number, which
    // forces a new read.
    std::optional<int> frame;
    bool isKnown = false;
};
constinit ProcessWide<NowCache> nowCache;

}

// The text depends on what is known: the caller's text if the servers' time is known, an ellipsis
// while connected without it, and otherwise a text for being offline.
std::string EndedText(std::string_view key) {
    const std::string ended = Translate(key);
    if (ServersTime::IsKnown())
        return ended;
    // A device that is online will soon know the servers' time. Only "…" is shown until then.
    if (const ServiceRef<IConnectionService> connection; connection && connection->Connected())
        return "…";
    const std::string offline = Translate("time_offline");
    // The offline text follows the letter case of the text it replaces: if that is entirely in
    // capitals, as a label may be, this one is too.
    return ended == ToUpper(ended) ? ToUpper(offline) : offline;
}

// With the servers' time known, 1 ms left is still running. Without it, 1000 ms already counts as
// ended and 1001 ms does not.
bool TimeFormat::HasEnded(int64_t milliseconds) { return milliseconds <= (ServersTime::IsKnown() ? 0 : 1000); }

// The checks go from large to small units, and each needs a count of at least 2, so a text never
// says one day, hour or minute. For example, 47 hours is less than two days and stays in hours,
// and 119,999 ms is only one whole minute and becomes 119 seconds.
std::string TimeFormat::MillisecondsToTimeLeftString(int64_t milliseconds) {
    const TimeSpan span = TimeSpan::FromMilliseconds(milliseconds);
    if (span.Days() >= 2)
        return Translate(DAYS_LEFT_TRANSLATION_KEY, span.Days());
    if (milliseconds / hourInMilliseconds >= 2)
        return Format("{0} {1}", milliseconds / hourInMilliseconds, Translate(HOURS_LEFT_TRANSLATION_KEY));
    if (milliseconds / minuteInMilliseconds >= 2)
        return Format("{0} {1}", milliseconds / minuteInMilliseconds, Translate(MINUTES_LEFT_TRANSLATION_KEY));
    if (HasEnded(milliseconds))
        return EndedText(EXPIRED_TRANSLATION_KEY);
    const auto seconds = int32_t(milliseconds / 1000);
    // The number is also passed to the translation, which needs it to choose the plural form. With
    // the servers' time known, the last 999 ms show 0 seconds.
    return Format("{0} {1}", seconds, Services::Translation()->TranslatePlural(SECONDS_LEFT_TRANSLATION_KEY, seconds));
}

std::string TimeFormat::MillisecondsToHumanReadable(int64_t milliseconds, TimePrecision precision) {
    return HasEnded(milliseconds) ? EndedText(EXPIRED_TRANSLATION_KEY)
                                  : FromTimeSpan(TimeSpan::FromMilliseconds(milliseconds), precision);
}

std::string TimeFormat::SecondsToHumanReadable(int64_t seconds, TimePrecision precision) {
    // HasEnded expects milliseconds. Until the servers' time is known, one second left therefore
    // gives the ended text.
    return HasEnded(seconds * 1000) ? EndedText(EXPIRED_TRANSLATION_KEY)
                                    : FromTimeSpan(TimeSpan::FromSeconds(seconds), precision);
}

// Seconds gives only the seconds part, so 65 seconds become "05". Hours drops full days, so 25
// hours become "01:00:00". Days, the default, loses nothing below two days.
std::string TimeFormat::FromTimeSpan(TimeSpan span, TimePrecision precision) {
    if (precision == TimePrecision::Seconds)
        return ToText(span.Seconds(), "D2");
    if (precision == TimePrecision::Hours)
        return ClockText(span.Hours(), span);
    if (precision != TimePrecision::Minutes) {
        if (span.Days() >= 2)
            return Translate(DAYS_LEFT_TRANSLATION_KEY, span.Days());
        // Full days are converted to hours here, so one day and one hour show 25 hours. Below one
        // hour the code falls through to minutes and seconds.
        if (const int64_t hours = span.Days() * DayInHours + span.Hours(); hours >= 1)
            return ClockText(hours, span);
    }
    return Format("{0:D2}:{1:D2}", span.Minutes(), span.Seconds());
}

// The cutoff itself already counts as days: with a cutoff of 3, 71 hours are shown as "71:00:00"
// and 72 hours as 3 days. The hours are taken from the total and can exceed 23.
std::string TimeFormat::FormattedTimeUnderDayCutoffFromMS(int64_t milliseconds, int32_t dayCutoff) {
    const TimeSpan span = TimeSpan::FromMilliseconds(milliseconds);
    return span.Days() < dayCutoff ? ClockText(milliseconds / hourInMilliseconds, span)
                                   : Translate(DAYS_LEFT_TRANSLATION_KEY, span.Days());
}

std::string TimeFormat::MillisecondsToJustDays(int64_t milliseconds) {
    const int64_t days = milliseconds / dayInMilliseconds;
    // One day has its own text without a number. Zero and negative times get the text for less
    // than a day.
    return days >= 2 ? Translate(X_DAYS, days) : Translate(days == 1 ? ONE_DAY : UNDER_A_DAY);
}

std::string TimeFormat::MillisecondsToStandardizedHumanReadable(int64_t milliseconds) {
    struct Unit {
        int64_t length;
        std::string_view key;
    };
    constexpr Unit second{1000, STD_SECOND_ABBREVIATION};
    constexpr Unit minute{minuteInMilliseconds, STD_MINUNTE_ABBREVIATION};
    constexpr Unit hour{hourInMilliseconds, STD_HOUR_ABBREVIATION};
    constexpr Unit day{dayInMilliseconds, STD_DAY_ABBREVIATION};
    // The remainder of the large unit is counted in whole small units, and a zero is left out: 90
    // s give one minute and 30 seconds, but one hour and 30 s give just one hour.
    const auto inTwo = [milliseconds](const Unit &large, const Unit &small) {
        const std::string text = Amount(milliseconds / large.length, large.key);
        const int64_t rest = milliseconds % large.length / small.length;
        return rest > 0 ? text + " " + Amount(rest, small.key) : text;
    };

    if (milliseconds <= 0)
        return Amount(0, second.key);
    // At least one second is shown while time is left, so 0 appears only when the time is over.
    if (milliseconds < minute.length)
        return Amount(std::max<int64_t>(1, milliseconds / second.length), second.key);
    if (milliseconds < hour.length)
        return inTwo(minute, second);
    // Exactly one day is shown as 24 hours.
    return milliseconds <= day.length ? inTwo(hour, minute) : inTwo(day, hour);
}

// HasEnded must come first, since the other function would show 0 seconds instead of the ended
// text.
std::string TimeFormat::MillisecondsToStdHumanReadableWithEnded(int64_t milliseconds) {
    return HasEnded(milliseconds) ? EndedText(STD_ENDED) : MillisecondsToStandardizedHumanReadable(milliseconds);
}

// Without a key for days, hours are the largest unit.
static std::string InLargestUnit(int64_t minutes, std::string_view minuteKey, std::string_view hourKey,
                                 std::string_view dayKey = {}) {
    constexpr int64_t dayInMinutes = TimeFormat::DayInHours * TimeFormat::HourInMinutes;
    // Only one unit is shown and the rest is dropped: 119 minutes become one hour. With a day key,
    // 1440 minutes are still 24 hours, while 1500 become one day.
    if (minutes < TimeFormat::HourInMinutes)
        return Amount(minutes, minuteKey);
    // Exactly one day is shown as 24 hours.
    return dayKey.empty() || minutes <= dayInMinutes ? Amount(minutes / TimeFormat::HourInMinutes, hourKey)
                                                     : Amount(minutes / dayInMinutes, dayKey);
}

// No day key is passed, so 1500 minutes are shown as 25 hours.
std::string TimeFormat::MinsOrHoursToStandardizedHumanReadable(int64_t minutes) {
    return InLargestUnit(minutes, STD_MINUNTE_ABBREVIATION, STD_HOUR_ABBREVIATION);
}

std::string TimeFormat::MinsOrHoursOrDaysToStandardizedHumanReadable(int64_t minutes) {
    return InLargestUnit(minutes, STD_MINUNTE_ABBREVIATION, STD_HOUR_ABBREVIATION, STD_DAY_ABBREVIATION);
}

std::string TimeFormat::MinsOrHoursToHumanReadable(int64_t minutes) {
    return InLargestUnit(minutes, MINUTE_ABBREVIATION_TRANSLATION_KEY, HOUR_ABBREVIATION_TRANSLATION_KEY);
}

std::string TimeFormat::MinsOrHoursOrDaysToHumanReadable(int64_t minutes) {
    return InLargestUnit(minutes, MINUTE_ABBREVIATION_TRANSLATION_KEY, HOUR_ABBREVIATION_TRANSLATION_KEY,
                         DAY_ABBREVIATION_TRANSLATION_KEY);
}

std::string TimeFormat::SecondsToHoursAndMinutesHumanReadable(int32_t seconds) {
    const int64_t hours = seconds / HourInSeconds;
    const int64_t minutes = seconds % HourInSeconds / MinuteInSeconds;
    // This check must precede the one for zero minutes. Otherwise 30 seconds, with no whole
    // minute, would be shown as 0 hours instead of 0 minutes.
    if (seconds < HourInSeconds)
        return Translate(MINUTE_NON_ABBREVIATION_TRANSLATION_KEY, minutes);
    if (minutes == 0)
        return Translate(HOUR_NON_ABBREVIATION_TRANSLATION_KEY, hours);
    return Amount(hours, HOUR_ABBREVIATION_TRANSLATION_KEY) + " " +
           Amount(minutes, MINUTE_ABBREVIATION_TRANSLATION_KEY);
}

std::string TimeFormat::MinutesOrHoursTranslated(int64_t minutes) {
    // The hour itself still counts as minutes. Above it the remainder is dropped, so 119 minutes
    // become 1 hour.
    return minutes <= HourInMinutes ? Translate(MINUTE_NON_ABBREVIATION_TRANSLATION_KEY, minutes)
                                    : Translate(HOUR_NON_ABBREVIATION_TRANSLATION_KEY, minutes / HourInMinutes);
}

int64_t TimeFormat::NowCached() {
    NowCache &cache = nowCache.Get();
    // The time may jump when the servers' time becomes known, so it is read again then.
    const int frame = FrameTime::FrameCount();
    // A new frame, a cleared cache or a change in whether the servers' time is known leads to a
    // new read. Otherwise the stored value is returned.
    if (const bool isKnown = ServersTime::IsKnown(); cache.frame != frame || cache.isKnown != isKnown)
        cache = {DateTimeUtil::GetUnixTime(), frame, isKnown};
    return cache.now;
}

// Only the frame is forgotten. The old time stays stored but is replaced by the next NowCached.
void TimeFormat::ClearNow() { nowCache.Get().frame.reset(); }

}
