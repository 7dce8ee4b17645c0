/*
 * Gives a quest's state as text and its recurrence dates in local time. Each date function builds
 * a QuestPeriods, which reads the rule and takes the server's time once, and then picks from its
 * starts.
 */
#include "Game/EventKit/Utilities/WendalQuestUtil.h"

#include "Foundation/Lenient.h"
#include "GameServices/quest/recurrence/Recurrence.h"

namespace Tarrowby {

namespace {

using gs::quest::Recurrence;

// All occurrences of a repeating quest, in UTC. If it repeats forever, only those around now.
struct QuestPeriods {
    explicit QuestPeriods(const Norvex::IQuestModel &model) {
        const Dictionary config = model.Config();
        // Without a config or a rule, starts stays empty and duration unset.
        if (const Dictionary rule = config ? DictionaryAt(config, "recurrence") : nullptr) {
            const gs::quest::RecurrencePattern pattern(rule);
            starts = Recurrence::Evaluate(pattern, 0, now).dates;
            duration = pattern.duration;
        }
    }
    std::optional<DateTime> CurrentStart() const { return Recurrence::InRecurrence(now, starts, duration); }

    // Set before the constructor's body runs, which passes it to Evaluate. It is kept so that
    // later searches in starts use the same moment.
    const DateTime now = ServersTime::Now();
    // Ascending.
    std::vector<DateTime> starts;
    std::optional<gs::quest::Duration> duration;
};

}

// The names must stand in the order of the enum's values, as the value is the index: 2 gives
// "InProgress". From 7 on the result is "Default", as it is for a negative value, which size_t
// turns into a huge one.
std::string_view WendalQuestUtil::GetQuestStateName(Norvex::QuestModelState state) {
    static constexpr std::string_view names[] = {"Locked",    "Available",      "InProgress", "AbleToComplete",
                                                 "Completed", "RewardsGranted", "Expired"};
    return size_t(state) < std::size(names) ? names[size_t(state)] : "Default";
}

std::optional<DateTime> WendalQuestUtil::DebugGetCurrentRecurrencePeriodStartTime(const Norvex::IQuestModel &model) {
    const std::optional<DateTime> start = QuestPeriods(model).CurrentStart();
    return start ? std::optional(start->ToLocal()) : std::nullopt;
}

std::optional<DateTime> WendalQuestUtil::DebugGetCurrentRecurrencePeriodEndTime(const Norvex::IQuestModel &model) {
    const QuestPeriods periods(model);
    const std::optional<DateTime> start = periods.CurrentStart();
    return start ? std::optional(Recurrence::AddDuration(*start, periods.duration).ToLocal()) : std::nullopt;
}

std::optional<DateTime> WendalQuestUtil::DebugGetNextRecurrencePeriodStartTime(const Norvex::IQuestModel &model) {
    const QuestPeriods periods(model);
    // Finds the first start strictly after now, which needs the ascending order. With starts at 8,
    // 12 and 16 o'clock, 12 o'clock gives 16. An empty list gives nullopt.
    const auto next = std::upper_bound(periods.starts.begin(), periods.starts.end(), periods.now);
    return next != periods.starts.end() ? std::optional(next->ToLocal()) : std::nullopt;
}

}
