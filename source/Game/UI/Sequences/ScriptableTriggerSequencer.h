#pragma once

#include "Game/Events/FlowEvent.h"
#include "Game/UI/Sequences/SequencedPopup.h"

namespace Norvex {
class TypedLogger;
}

namespace Tarrowby {

// An event by which content can report that a step is done.
struct TriggerExecutionDone : FlowEvent<TriggerExecutionDone> {};

// The base of sequence steps that are no popups, such as badges sliding in. A subclass's Execute must first call the
// Execute of this class, and call Complete when the step is done.
class ScriptableSequencedTrigger : public DataAsset {
public:
    virtual void Execute(Action onComplete) { onCompleteAction = std::move(onComplete); }

    static void Describe(TypeDescription<ScriptableSequencedTrigger> type);

protected:
    virtual void Complete() { std::exchange(onCompleteAction, {})(); }
    Norvex::TypedLogger &TypedLogger() const;

private:
    Action onCompleteAction;
};

// Runs ScriptableSequencedTriggers one after another, if its validator agrees. Without a validator, it runs none.
class ScriptableTriggerSequencer final : public DataAsset {
public:
    // Starts the steps. Ignored while they are running.
    void Execute(Action onComplete = {}, const SequenceContext &context = nullptr);

    static void Describe(TypeDescription<ScriptableTriggerSequencer> type);

private:
    bool IsDue() const;
    void ExecuteSequencedTrigger();
    void OnTriggerComplete();
    void Complete();

    Ref<Norvex::AssetValidator> validator;
    std::vector<Ref<ScriptableSequencedTrigger>> triggers;

    bool running = false;
    size_t curTriggerIndex = 0;
    Action onCompleteAction;
};

}
