#pragma once

#include "Game/Events/FlowEvent.h"
#include "Game/UI/Sequences/SequencedPopup.h"

namespace Norvex {
class TypedLogger;
}

namespace Tarrowby {

// For content that wants to tell of the end of such a step.
struct TriggerExecutionDone : FlowEvent<TriggerExecutionDone> {};

// A step that is no popup, such as badges sliding in. A class calls this Execute first, and Complete when it is done.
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

// Runs such steps one after the other, if its validator holds: without one it runs none.
class ScriptableTriggerSequencer final : public DataAsset {
public:
    // Ignored while it runs.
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
