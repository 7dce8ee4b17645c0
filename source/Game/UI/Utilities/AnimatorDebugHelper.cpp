/*
 * Reads the pending triggers of an animator, logs them, and remembers in which states they were
 * seen. ProcessStateExit feeds the records, while ProcessStateEnter only logs. The records are
 * shared by the whole process and found by trigger name alone, so animators with a trigger of the
 * same name share one record. Both lists in them are bounded and drop their oldest item when full.
 */
#include "Game/UI/Utilities/AnimatorDebugHelper.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

namespace {

struct TriggerRecord {
    std::string Trigger;
    std::string FirstState;
    std::vector<std::string> RecentStates;
};
// In the order in which they were first seen.
constinit ProcessWide<std::vector<TriggerRecord>> triggerRecords;

// The returned reference is valid only until the list changes again. The limit must be above 0,
// since a full list loses its first item.
template <typename T>
T &AppendDroppingOldest(std::vector<T> &items, size_t limit, T item) {
    if (items.size() == limit)
        items.erase(items.begin());
    return items.emplace_back(std::move(item));
}

// Gives an empty text if no record is wanted.
template <typename Filter>
std::string HistoryOf(Filter isWanted) {
    std::vector<std::string> texts;
    for (const auto &[trigger, firstState, recentStates] : triggerRecords.Get()) {
        if (isWanted(trigger))
            texts.push_back(Format("{0}:{1}->[{2}]", trigger, firstState, Join(",", recentStates)));
    }
    return Join(" | ", texts);
}

std::string WithoutSpaces(std::string_view stateName) { return Replace(stateName, " ", ""); }

}

std::vector<std::string> AnimatorDebugHelper::GetPendingTriggers(const Animator *animator) {
    return animator ? animator->PendingTriggers() : std::vector<std::string>();
}

bool AnimatorDebugHelper::IsTriggerPending(const Animator *animator, std::string_view triggerName) {
    return std::ranges::count(GetPendingTriggers(animator), triggerName) > 0;
}

// Works on a copy of the names, so resetting a trigger can't disturb the loop. For a null animator
// the list is empty, and the pointer is never used.
int32_t AnimatorDebugHelper::ResetAllPendingTriggers(Animator *animator) {
    const std::vector<std::string> pending = GetPendingTriggers(animator);
    for (const std::string &trigger : pending)
        animator->ResetTrigger(trigger);
    return int32_t(pending.size());
}

std::string AnimatorDebugHelper::GetParameterValueString(const Animator &animator, const AnimatorParameter &parameter) {
    switch (parameter.type) {
    case AnimatorParameterType::Float:
        return ToText(animator.GetFloat(parameter.hash), "F2");
    case AnimatorParameterType::Int:
        return ToText(animator.GetInteger(parameter.hash));
    case AnimatorParameterType::Bool:
        return animator.GetBool(parameter.hash) ? "True" : "False";
    // A trigger is looked up by name among the pending ones; "consumed" therefore also stands for
    // one that was never set.
    case AnimatorParameterType::Trigger:
        return IsTriggerPending(&animator, parameter.name) ? "PENDING" : "consumed";
    }
    return "unknown";
}

void AnimatorDebugHelper::LogPendingTriggers(const Animator *animator, std::string_view context,
                                             Norvex::TypedLogger *logger) {
    const std::vector<std::string> pending = GetPendingTriggers(animator);
    if (pending.empty())
        return;
    const std::string line =
        Format("[ANIMATOR_DEBUG] {0} has {1} pending trigger(s): {2}", context, pending.size(), Join(", ", pending));
    if (!logger)
        Console::Warning(line);
    else
        logger->Info(line);
}

void AnimatorDebugHelper::ProcessStateEnter(const Animator *animator, std::string_view stateName,
                                            Norvex::TypedLogger *logger) {
    LogPendingTriggers(animator, "Entering " + WithoutSpaces(stateName), logger);
}

void AnimatorDebugHelper::ProcessStateExit(const Animator *animator, std::string_view stateName,
                                           Norvex::TypedLogger *logger) {
    RecordPendingTriggers(animator, stateName);
    LogPendingTriggers(animator, "Exiting " + WithoutSpaces(stateName), logger);
}

// Suppose that Win is pending when "Play Game" and then "Post Level" are left. The first call
// creates a record with the first state PlayGame and adds PlayGame to its recent states; the
// second adds PostLevel, which gives Win:PlayGame->[PlayGame,PostLevel]. A seventh state pushes
// out the first PlayGame, but FirstState keeps it. Leaving the same state twice adds it twice.
void AnimatorDebugHelper::RecordPendingTriggers(const Animator *animator, std::string_view stateName) {
    std::vector<TriggerRecord> &records = triggerRecords.Get();
    const std::string state = WithoutSpaces(stateName);
    for (const std::string &trigger : GetPendingTriggers(animator)) {
        const auto known = std::ranges::find(records, trigger, &TriggerRecord::Trigger);
        // An eleventh trigger drops the record that was created first, even if its trigger is
        // still pending. If that one is seen again, it gets a new record with a new first state.
        TriggerRecord &record =
            known != records.end() ? *known : AppendDroppingOldest(records, MAX_TRACKED_TRIGGERS, {trigger, state});
        AppendDroppingOldest(record.RecentStates, MAX_RECENT_STATES, state);
    }
}

std::string AnimatorDebugHelper::GetPendingTriggersHistory() {
    return HistoryOf([](const std::string &) { return true; });
}

// Filters by what is pending now, but the states come from the shared records. A pending trigger
// that hasn't been recorded yet is missing.
std::string AnimatorDebugHelper::GetPendingTriggersWithSource(const Animator *animator) {
    return HistoryOf([&](const std::string &trigger) { return IsTriggerPending(animator, trigger); });
}

void AnimatorDebugHelper::ClearTriggerTracking() { triggerRecords.Get().clear(); }

void AnimatorDebugHelper::ClearTriggerSource(std::string_view triggerName) {
    std::erase_if(triggerRecords.Get(), [&](const TriggerRecord &record) { return record.Trigger == triggerName; });
}

}
