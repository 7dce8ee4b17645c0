#include "Game/UI/Sequences/ScriptableTriggerSequencer.h"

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
    if (std::exchange(running, true))
        return;
    onCompleteAction = std::move(onComplete);
    curTriggerIndex = 0;
    if (validator && validator->IsValid())
        ExecuteSequencedTrigger();
    else
        Complete();
}

void ScriptableTriggerSequencer::ExecuteSequencedTrigger() {
    if (curTriggerIndex < triggers.size())
        return triggers[curTriggerIndex]->Execute(Delegate(this, &ScriptableTriggerSequencer::OnTriggerComplete));
    Services::GetLogger<ScriptableTriggerSequencer>().Warn(
        "ScriptableTriggerSequencer ExecuteSequencedTrigger could not execute triggerIndex {0} for total triggers {1}",
        curTriggerIndex, triggers.size());
    Complete();
}

void ScriptableTriggerSequencer::OnTriggerComplete() {
    if (++curTriggerIndex < triggers.size())
        ExecuteSequencedTrigger();
    else
        Complete();
}

void ScriptableTriggerSequencer::Complete() {
    std::exchange(onCompleteAction, {})();
    running = false;
}

void ScriptableSequencedTrigger::Describe(TypeDescription<ScriptableSequencedTrigger> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(TriggerExecutionDone, "Tarrowby.TriggerExecutionDone")
DESCRIBED_TYPE(ScriptableSequencedTrigger, "Tarrowby.ScriptableSequencedTrigger")

void ScriptableTriggerSequencer::Describe(TypeDescription<ScriptableTriggerSequencer> type) {
    type.Base<DataAsset>().Fields<&ScriptableTriggerSequencer::validator, &ScriptableTriggerSequencer::triggers>();
}
DESCRIBED_TYPE(ScriptableTriggerSequencer, "Tarrowby.ScriptableTriggerSequencer")

}
