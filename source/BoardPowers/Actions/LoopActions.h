#pragma once

#include "BoardPowers/Actions/ActionLists.h"

// Actions that run another one again and again, and at least once. The start delay comes before every pass.
namespace BoardPowers {

// So many times; with a negative count until it is stopped.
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
    // How many passes there are to be, for each activation.
    virtual int32_t LoopCount(const IActionablePower &power) const { return loopCount; }
    // After each pass.
    virtual bool IsDone();

private:
    void OnActionComplete(IPowerAction &action);

    const std::unique_ptr<IPowerAction> action;
    const int32_t loopCount;
    int32_t passesLeft = 0;
    StepDriver steps;
};

// Once for each of the power's grid keys.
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

// As long as the iteration over them has a current one.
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

// Until the power is charged.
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
