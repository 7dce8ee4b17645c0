/*
 * Decides whether the conditions for a task's change of state hold. Judge, in the header, casts
 * the data to the class that a validator expects and calls its IsValid. For periods,
 * CalculateRemaining takes the subclass's clock and the values of the chosen period, and
 * IsValidRemaining compares the result with hasRemaining. Nothing is kept between calls, so an
 * answer depends on the settings, the data and the clock alone.
 */
#include "Game/EventKit/Tasks/EventTaskSequencerValidators.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Time.h"

#include <algorithm>

namespace Tarrowby {

using Helper = OptInEventTaskSequencerDataHelper;

bool BooleanDataEventTaskSequencerValidator::IsValid(const IEventTaskSequencerData *data) const {
    const Dictionary values = data ? data->SequencerData() : nullptr;
    const Value *value = values ? values.Find(keyToCompare) : nullptr;
    // A missing key fails whatever requiredValue is. A value that is there but can't be converted
    // to bool counts as false, so it passes when requiredValue is false.
    return value && TryConvert<bool>(*value).value_or(false) == requiredValue;
}

// --- Time windows ---

int64_t Helper::GetRemaining(int64_t startedVal, int64_t durationVal, int64_t currentVal) {
    // With a start of 1000 and a duration of 500, a current value of 1200 leaves 300; at 1600 the
    // sum is -100, which is raised to 0.
    return std::max<int64_t>(0, startedVal + durationVal - currentVal);
}

// Overlapping ranges aren't merged: their order in the list decides which one is returned.
std::optional<Helper::Range> Helper::ActiveSuppression(const std::vector<Range> &ranges, int64_t currentVal) {
    const auto active = std::ranges::find_if(
        ranges, [currentVal](const Range &range) { return range.first <= currentVal && currentVal <= range.second; });
    return active == ranges.end() ? std::nullopt : std::optional(*active);
}

bool Helper::SuppressionIsActive(const std::vector<Range> &ranges, int64_t currentVal, Range &range) {
    const std::optional<Range> active = ActiveSuppression(ranges, currentVal);
    range = active.value_or(Range());
    return active.has_value();
}

int64_t Helper::GetSuppressionRemaining(const std::vector<Range> &ranges, int64_t currentVal) {
    const std::optional<Range> active = ActiveSuppression(ranges, currentVal);
    // For the range (100, 200), 150 gives 50. At 200 the range is still active but 0 is left, the
    // same result as with no active range.
    return active ? active->second - currentVal : 0;
}

bool OptInEventTaskSequencerValidator::IsValid(const IOptInEventTaskSequencerData *data) const {
    return data && IsValidRemaining(CalculateRemaining(*data));
}

int64_t OptInEventTaskSequencerValidator::CalculateRemaining(const IOptInEventTaskSequencerData &data) const {
    const int64_t now = GetCurrentValueForRemaining();
    switch (remainingType) {
    case RemainingType::OptIn:
        return Helper::GetRemaining(data.CurrentOptInStartedVal(), data.OptInVal(), now);
    // The 1 isn't a measured time: IsValidRemaining looks only at whether the result is above 0. A
    // start of 0 or less doesn't count as under way and goes through the usual sum.
    case RemainingType::Task:
        // While the clock may be wrong, there is always some time left, so that it can't end a task that is under way.
        return data.CurrentTaskStartedVal() > 0 && !ServersTime::IsKnown()
                   ? 1
                   : Helper::GetRemaining(data.CurrentTaskStartedVal(), data.TaskVal(), now);
    case RemainingType::Locked:
        return Helper::GetRemaining(data.CurrentLockedStartedVal(), data.LockedVal(), now);
    case RemainingType::TillNext:
        // Unlike the other results, this one can be negative: an end of 500 and a current value of
        // 800 give -300, which IsValidRemaining treats like 0.
        return Helper::GetTillNextOptInRemaining(data.OptInEndWonVal(), now);
    case RemainingType::Suppression:
        return Helper::GetSuppressionRemaining(data.SuppressionRanges(), now);
    }
    // Reached only if remainingType holds a number outside the enum, which then counts as a period
    // with no time left.
    return 0;
}

int64_t TimeOptInEventTaskSequencerValidator::GetCurrentValueForRemaining() const {
    return Norvex::DateTimeUtil::GetUnixTimeInMilliseconds();
}

void EventTaskSequencerValidator::Describe(TypeDescription<EventTaskSequencerValidator> type) {
    type.Base<DataAsset>();
}
DESCRIBED_TYPE(EventTaskSequencerValidator, "Tarrowby.EventTaskSequencerValidator")

void BooleanDataEventTaskSequencerValidator::Describe(TypeDescription<BooleanDataEventTaskSequencerValidator> type) {
    using Self = BooleanDataEventTaskSequencerValidator;
    type.Base<EventTaskSequencerValidator>().Fields<&Self::keyToCompare, &Self::requiredValue>();
}
DESCRIBED_TYPE(BooleanDataEventTaskSequencerValidator, "Tarrowby.BooleanDataEventTaskSequencerValidator")

void OptInEventTaskSequencerValidator::Describe(TypeDescription<OptInEventTaskSequencerValidator> type) {
    type.Base<EventTaskSequencerValidator>()
        .Fields<&OptInEventTaskSequencerValidator::remainingType, &OptInEventTaskSequencerValidator::hasRemaining>();
}
DESCRIBED_TYPE(OptInEventTaskSequencerValidator, "Tarrowby.OptInEventTaskSequencerValidator")
DESCRIBED_ENUM(OptInEventTaskSequencerValidator::RemainingType,
               "Tarrowby.OptInEventTaskSequencerValidator.RemainingType",
               {"OptIn", OptInEventTaskSequencerValidator::RemainingType::OptIn},
               {"Task", OptInEventTaskSequencerValidator::RemainingType::Task},
               {"Locked", OptInEventTaskSequencerValidator::RemainingType::Locked},
               {"TillNext", OptInEventTaskSequencerValidator::RemainingType::TillNext},
               {"Suppression", OptInEventTaskSequencerValidator::RemainingType::Suppression})

void TimeOptInEventTaskSequencerValidator::Describe(TypeDescription<TimeOptInEventTaskSequencerValidator> type) {
    // The fields that choose the period and the expected outcome are described by the base.
    type.Base<OptInEventTaskSequencerValidator>();
}
DESCRIBED_TYPE(TimeOptInEventTaskSequencerValidator, "Tarrowby.TimeOptInEventTaskSequencerValidator")

void WinStreakEventTaskSequencerValidator::Describe(TypeDescription<WinStreakEventTaskSequencerValidator> type) {
    type.Base<EventTaskSequencerValidator>();
}
DESCRIBED_TYPE(WinStreakEventTaskSequencerValidator, "Tarrowby.WinStreakEventTaskSequencerValidator")

}
