/*
 * Runs a list of steps in order, where each step starts the next one through its completion
 * callback. Execute asks the validator and begins with the first step, OnTriggerComplete moves the
 * index on, and Complete ends the run with the caller's callback. A step may complete inside its
 * own Execute, so these calls can nest, and the index may have moved by the time a step returns.
 */
#include "Game/UI/Sequences/ScriptableTriggerSequencer.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

Norvex::TypedLogger &ScriptableSequencedTrigger::TypedLogger() const {
    return Norvex::Services::GetLogger(Type::OfObject(*this));
}

using namespace Norvex;

void ScriptableTriggerSequencer::Execute(Action onComplete, const SequenceContext &) {
    // A call during a run returns before it touches the stored callback, so its own onComplete is
    // never called.
    if (std::exchange(running, true))
        return;
    onCompleteAction = std::move(onComplete);
    curTriggerIndex = 0;
    if (IsDue())
        ExecuteSequencedTrigger();
    else
        Complete();
}

// Whether the validator lets the steps run. If it throws, they don't, and the sequence completes at once.
bool ScriptableTriggerSequencer::IsDue() const {
    try {
        return validator && validator->IsValid();
    } catch (...) {
        CaughtExceptionLogger::Error<ScriptableTriggerSequencer>();
        return false;
    }
}

void ScriptableTriggerSequencer::ExecuteSequencedTrigger() {
    // The index is copied because the step may move curTriggerIndex on before it returns or
    // throws.
    if (const size_t index = curTriggerIndex; index < triggers.size()) {
        try {
            return triggers[index]->Execute(Delegate(this, &ScriptableTriggerSequencer::OnTriggerComplete));
        } catch (...) {
            CaughtExceptionLogger::Error<ScriptableTriggerSequencer>();
        }
        // If this step had completed before its error, the next one has already begun. Otherwise it begins now.
        if (running && curTriggerIndex == index)
            OnTriggerComplete();
        return;
    }
    // Only reached if there are no steps at all, since OnTriggerComplete checks the bound before
    // it starts another step.
    Services::GetLogger<ScriptableTriggerSequencer>().Warn(
        "ScriptableTriggerSequencer ExecuteSequencedTrigger could not execute triggerIndex {0} for total triggers {1}",
        curTriggerIndex, triggers.size());
    Complete();
}

// With three steps, the index goes to 1 and 2 to start the later ones, and at 3 the run completes.
void ScriptableTriggerSequencer::OnTriggerComplete() {
    if (++curTriggerIndex < triggers.size())
        ExecuteSequencedTrigger();
    else
        Complete();
}

// running is cleared first, so that the callback can start the steps again instead of being
// ignored.
void ScriptableTriggerSequencer::Complete() {
    running = false;
    std::exchange(onCompleteAction, {})();
}

void ScriptableSequencedTrigger::Describe(TypeDescription<ScriptableSequencedTrigger> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(TriggerExecutionDone, "Tarrowby.TriggerExecutionDone")
DESCRIBED_TYPE(ScriptableSequencedTrigger, "Tarrowby.ScriptableSequencedTrigger")

void ScriptableTriggerSequencer::Describe(TypeDescription<ScriptableTriggerSequencer> type) {
    type.Base<DataAsset>().Fields<&ScriptableTriggerSequencer::validator, &ScriptableTriggerSequencer::triggers>();
}
DESCRIBED_TYPE(ScriptableTriggerSequencer, "Tarrowby.ScriptableTriggerSequencer")

}
