/*
 * Keeps the number of wins per UTC day in a dictionary whose keys are Unix times in seconds, and
 * averages them over recent days. AddWins puts a win into the entry of its day. Asking for the
 * average first clears entries that are too old or unreadable, and the calculation relies on that.
 */
#include "Game/Player/Days/AverageWinsData.h"

#include "Game/Player/StoredKey.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/LastHeardTime.h"

namespace Tarrowby {

static constexpr int64_t SECONDS_OF_A_WIN_DAY = 86400;

// Empty for a key that is no time.
static std::optional<int64_t> TimeOfWinDay(std::string_view key) {
    const std::optional<int64_t> time = TryParse<int64_t>(key);
    return time && AverageWinsData::ValidUnixTimestampSeconds(*time) ? time : std::nullopt;
}

static double DaysBetween(int64_t winDay, int64_t now) {
    return static_cast<double>(now - winDay) / SECONDS_OF_A_WIN_DAY;
}

int64_t AverageWinsData::RoundDownToDay(int64_t timestamp) {
    // The second remainder makes times before 1970 round down as well: -1 gives a remainder of
    // 86399 and so the day -86400, not 0.
    return timestamp - (timestamp % SECONDS_OF_A_WIN_DAY + SECONDS_OF_A_WIN_DAY) % SECONDS_OF_A_WIN_DAY;
}

bool AverageWinsData::ValidUnixTimestampSeconds(int64_t timestamp) {
    return timestamp >= -62'135'596'800 && timestamp <= 253'402'300'799;
}

int32_t AverageWinsData::WinsUnder(std::string_view key) const {
    return ReadStored<int32_t>(dict, key, 0, IfMissing::WriteBack);
}

void AverageWinsData::AddWins(int64_t timestamp, int32_t count) const {
    if (!ValidUnixTimestampSeconds(timestamp))
        return;
    const int64_t day = RoundDownToDay(timestamp);
    const std::vector<std::string> keys = StoredKeysOf(dict);
    // Compares days rather than keys, so an entry whose key is not midnight is reused. A win at
    // 90000 belongs to day 86400, and so does an existing key 100000.
    const auto ofThatDay = std::ranges::find_if(keys, [&](const std::string &key) {
        const std::optional<int64_t> time = TimeOfWinDay(key);
        return time && RoundDownToDay(*time) == day;
    });
    const std::string key = ofThatDay != keys.end() ? *ofThatDay : ToText(day);
    Set(key, WinsUnder(key) + count);
}

void AverageWinsData::ClearWinsByLastDays(int32_t timePeriod) const {
    // The keys are in seconds, so the milliseconds are divided away.
    const int64_t now = LastHeardTime::Now() / 1000;
    for (const std::string &key : StoredKeysOf(dict)) {
        const std::optional<int64_t> time = TimeOfWinDay(key);
        // Also removes days after today: they come from a clock that was ahead.
        if (!time || DaysBetween(*time, now) > timePeriod + 1.0 || (ServersTime::IsKnown() && *time > now))
            dict.Remove(key);
    }
}

float AverageWinsData::GetAverageWinsFromLastDays(int32_t timePeriod) const {
    ClearWinsByLastDays(timePeriod);
    float wins = 0;
    int32_t days = 0;
    for (const std::string &key : StoredKeysOf(dict)) {
        // Every key left by ClearWinsByLastDays is a valid time, so the optional can be read
        // without a check.
        const double age = DaysBetween(*TimeOfWinDay(key), Norvex::DateTimeUtil::GetUnixTime());
        // Ages count from midnight, so today is below 1 and is left out. With a timePeriod of 7 at
        // noon, yesterday is 1.5 and the earliest day that counts is 7.5.
        if (age >= 1 && age < timePeriod + 1.0) {
            wins += static_cast<float>(WinsUnder(key));
            days++;
        }
    }
    return days > 0 ? wins / static_cast<float>(days) : 0;
}

}
