#pragma once

#include "BoardPowers/Actions/ActionLists.h"

// Actions that repeat another action, at least once. The start delay comes before every repetition.
namespace BoardPowers {

// Repeats the action loopCount times; with a negative loopCount until it is stopped.
struct ForLoopActionDefinition : PowerActionDefinition {
    Ref<PowerActionDefinition> action;
    int32_t loopCount = 1;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<ForLoopActionDefinition> type);
};
class ForLoopAction : public PowerAction {
public:
    explicit ForLoopAction(const ForLoopActionDefinition &definition);

    void Activate(IActionablePower &power, const CompletionCallback &onComplete) override;
    void Deactivate() override;
    void Dispose() override;

protected:
    void Start() override;
    void Stop() override { steps.Reset(); }
    // The number of repetitions, read at each activation.
    virtual int32_t LoopCount(const IActionablePower &power) const { return loopCount; }
    // Called after each repetition. Returns whether it was the last.
    virtual bool IsDone();

private:
    void OnActionComplete(IPowerAction &action);

    const std::unique_ptr<IPowerAction> action;
    const int32_t loopCount;
    int32_t passesLeft = 0;
    StepDriver steps;
};

// Repeats the action once for each of the power's cells.
struct ForGridKeysLoopPowerActionDefinition final : ForLoopActionDefinition {
    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<ForGridKeysLoopPowerActionDefinition> type);
};
class ForGridKeysLoopAction final : public ForLoopAction {
public:
    using ForLoopAction::ForLoopAction;

protected:
    int32_t LoopCount(const IActionablePower &power) const override;
};

// Repeats the action as long as the iteration over the power's cells has a current cell.
struct WhileIteratorValidActionDefinition final : ForLoopActionDefinition {
    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<WhileIteratorValidActionDefinition> type);
};
class WhileIteratorValidAction final : public ForLoopAction {
public:
    using ForLoopAction::ForLoopAction;

protected:
    bool IsDone() override;
};

// Repeats the action until the power is charged.
struct ChargeNotFullActionDefinition final : ForLoopActionDefinition {
    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<ChargeNotFullActionDefinition> type);
};
class ChargeNotFullAction final : public ForLoopAction {
public:
    using ForLoopAction::ForLoopAction;

protected:
    bool IsDone() override;
};

}
