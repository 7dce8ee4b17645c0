/*
 * Writes the time left until a Unix timestamp to a label. SetValues stores the end and shows the
 * first text. After that, each fixed step compares whole seconds and rewrites the label only when
 * they have changed.
 */
#include "GameServices/crm/v3/popup/transitions/TimerModule.h"

#include "Foundation/Describe.h"
#include "GameServices/crm/v3/popup/containers/PopupAsset.h"
#include "Hostside/Text/Label.h"

namespace gs::crm::v3::popup {

namespace transitions {

void TimerModule::SetValues(const containers::PopupTimer &timer) {
    _format = timer.format;
    _end = ui::Helper::UnixTimestampToDateTime(timer.timestamp);
    ShowTime();
}

// Stays at zero once the end has passed.
TimeSpan TimerModule::Left() const { return std::max(TimeSpan(), _end - ServersTime::Now()); }

// The time left is added to midnight of day 1, so 25 hours read as 01:00 on day 2.
std::string TimerModule::TimeRemaining() const { return ToText(DateTime() + Left(), _format); }

void TimerModule::ShowTime() {
    _shownSeconds = int64_t(Left().TotalSeconds());
    Require(GetComponent<Label>(), "label").SetText(TimeRemaining());
}

void TimerModule::OnFixedStep() {
    if (int64_t(Left().TotalSeconds()) != _shownSeconds)
        ShowTime();
}

void TimerModule::Describe(TypeDescription<TimerModule> type) { type.Base<Component>(); }
DESCRIBED_TYPE(TimerModule, "gs.crm.v3.popup.transitions.TimerModule")

}

DateTime ui::Helper::UnixTimestampToDateTime(double unixTime) {
    const auto ticks = Checked<int64_t>(unixTime * double(TimeSpan::TicksPerSecond));
    return DateTime(DateTime::UnixEpochTicks, DateTimeKind::Utc) + TimeSpan::FromTicks(ticks);
}

double ui::Helper::DateTimeToUnixTimestamp(const DateTime &dateTime, bool toUniversal) {
    // Without toUniversal the clock time is taken as it stands, which gives a true Unix timestamp
    // only for a time in UTC.
    const DateTime time = toUniversal ? dateTime.ToUtc() : dateTime;
    return TimeSpan::FromTicks(time.Ticks() - DateTime::UnixEpochTicks).TotalSeconds();
}

}
