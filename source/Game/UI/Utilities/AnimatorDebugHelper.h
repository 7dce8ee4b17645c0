#pragma once

#include "Hostside/Animation/Animator.h"

namespace Norvex {
class TypedLogger;
}

namespace Tarrowby {

// Finds animator triggers that are still pending because no transition has used them: they may start a transition much
// later. Records, for the whole process, in which states they were seen. Every animator may be null.
class AnimatorDebugHelper {
public:
    static constexpr size_t MAX_TRACKED_TRIGGERS = 10;
    static constexpr size_t MAX_RECENT_STATES = 6;

    // The names of the pending triggers, in the order of the animator's parameters.
    static std::vector<std::string> GetPendingTriggers(const Animator *animator);
    static bool HasPendingTriggers(const Animator *animator) { return !GetPendingTriggers(animator).empty(); }
    static bool IsTriggerPending(const Animator *animator, std::string_view triggerName);
    // Returns the number of triggers that were reset.
    static int32_t ResetAllPendingTriggers(Animator *animator);
    static std::string GetParameterValueString(const Animator &animator, const AnimatorParameter &parameter);

    // Logs the pending triggers; without a logger, as a warning on the console.
    static void LogPendingTriggers(const Animator *animator, std::string_view context,
                                   Norvex::TypedLogger *logger = nullptr);
    static void ProcessStateEnter(const Animator *animator, std::string_view stateName,
                                  Norvex::TypedLogger *logger = nullptr);
    // Logs the pending triggers, and adds them to GetPendingTriggersHistory.
    static void ProcessStateExit(const Animator *animator, std::string_view stateName,
                                 Norvex::TypedLogger *logger = nullptr);

    static void RecordPendingTriggers(const Animator *animator, std::string_view stateName);
    // All recorded triggers with the states in which they were pending: the first one and, in brackets, the latest
    // ones.
    //     Win:PlayGame->[PlayGame,PostLevel] | Quit:Map->[Map]
    static std::string GetPendingTriggersHistory();
    // Like GetPendingTriggersHistory, but only with triggers that are still pending.
    static std::string GetPendingTriggersWithSource(const Animator *animator);
    static void ClearTriggerTracking();
    static void ClearTriggerSource(std::string_view triggerName);
};

}
