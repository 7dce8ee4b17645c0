#include "Game/Player/Days/DayCounts.h"

#include "Game/Player/StoredKey.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

// Until the servers have told the time, the device's clock may say a day that is long over.
int32_t DayCounts::Today() {
    return std::max(static_cast<int32_t>(Norvex::DateTimeUtil::GetUnixTime() / 86400), LastHeardTime::Day());
}

bool DayCounts::Contains(int32_t day) const { return counts.Has(ToText(day)); }
void DayCounts::Set(int32_t day, int32_t count) const { counts.Set(ToText(day), count); }
void DayCounts::Remove(int32_t day) const { counts.Remove(ToText(day)); }

int32_t DayCounts::operator[](int32_t day) const {
    return ReadStored<int32_t>(counts, ToText(day), 0, IfMissing::LeaveMissing);
}

std::vector<int32_t> DayCounts::Days() const {
    std::vector<int32_t> days;
    const int32_t today = Today();
    for (const std::string &key : StoredKeysOf(counts)) {
        const std::optional<int32_t> day = TryParse<int32_t>(key);
        // Days after today come from a clock that was ahead.
        if (day && ToText(*day) == key && (*day <= today || !ServersTime::IsKnown()))
            days.push_back(*day);
        else
            counts.Remove(key);
    }
    std::ranges::sort(days, std::greater());
    return days;
}

bool DayCounts::KeepNewest(int32_t dayCount) const {
    std::vector<int32_t> days = Days();
    // Days after the servers' last known time may come from a device clock that is ahead. They stay in `counts`, but
    // don't count towards `dayCount`.
    std::erase_if(days, [last = LastHeardTime::Day()](int32_t day) { return day > last; });
    const auto kept = static_cast<size_t>(std::max(dayCount, 0));
    for (size_t i = kept; i < days.size(); i++)
        Remove(days[i]);
    return days.size() > kept;
}

DayCounts::Total DayCounts::OfLastDays(int32_t dayCount) const {
    Total total;
    for (int32_t today = Today(), day = today - dayCount; day < today; day++) {
        total.days += Contains(day);
        total.sum += (*this)[day];
    }
    return total;
}

}
