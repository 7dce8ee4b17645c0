#pragma once

#include "Hostside/Scene/Component.h"

namespace Kelvane::StorekitSdk {

// Runs the store kit's delays and routines, on a scene object of its own that outlives scenes.
class RoutineUtils final : public Component {
public:
    static RoutineUtils &Instance();

    // Runs the first step before it returns. The returned reference is the argument itself, so keep a copy.
    static const Routine &Run(const Routine &routine) { return Instance().StartRoutine(routine); }
    static void Stop(const Routine &routine) { routine.Stop(); }
    // Runs the action after this many seconds of game time.
    static void AfterDelay(float seconds, Action action) { Run(RunAfterDelay(seconds, std::move(action))); }

    static void Describe(TypeDescription<RoutineUtils> type);

private:
    static Routine RunAfterDelay(float seconds, Action action);
};

}
