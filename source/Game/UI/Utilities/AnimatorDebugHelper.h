#pragma once

#include "Hostside/Animation/Animator.h"

namespace Norvex {
class TypedLogger;
}

namespace Tarrowby {

// A trigger that nobody uses stays pending, and may fire a transition much later. This finds such triggers, and
// remembers for the whole process in which states they were seen. Every animator may be none.
class AnimatorDebugHelper {
public:
    static constexpr size_t MAX_TRACKED_TRIGGERS = 10;
    static constexpr size_t MAX_RECENT_STATES = 6;

    // In the order of the parameters.
    static std::vector<std::string> GetPendingTriggers(const Animator *animator);
    static bool HasPendingTriggers(const Animator *animator) { return !GetPendingTriggers(animator).empty(); }
    static bool IsTriggerPending(const Animator *animator, std::string_view triggerName);
    // Tells how many there were.
    static int32_t ResetAllPendingTriggers(Animator *animator);
    static std::string GetParameterValueString(const Animator &animator, const AnimatorParameter &parameter);

    // Without a logger as a warning on the console.
    static void LogPendingTriggers(const Animator *animator, std::string_view context,
                                   Norvex::TypedLogger *logger = nullptr);
    static void ProcessStateEnter(const Animator *animator, std::string_view stateName,
                                  Norvex::TypedLogger *logger = nullptr);
    // Also records them.
    static void ProcessStateExit(const Animator *animator, std::string_view stateName,
                                 Norvex::TypedLogger *logger = nullptr);

    static void RecordPendingTriggers(const Animator *animator, std::string_view stateName);
    // "Win:PlayGame->[PlayGame,PostLevel] | Quit:Map->[Map]": each with its first state and the latest ones.
    static std::string GetPendingTriggersHistory();
    // The same of those that are still pending.
    static std::string GetPendingTriggersWithSource(const Animator *animator);
    static void ClearTriggerTracking();
    static void ClearTriggerSource(std::string_view triggerName);
};

}
