#pragma once

#include "BoardPowers/Actions/PowerAction.h"
#include "BoardPowers/Modules/GridKeysModule.h"

// Actions that walk and change the power's list of cells. All complete at once.
namespace BoardPowers {

// Its cells are the current ones one after another, until the iteration ends.
struct BeginGridKeyIterationActionDefinition final : PowerActionDefinition {
    bool reverse = false;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<BeginGridKeyIterationActionDefinition> type);
};
class BeginGridKeyIterationAction final : public PowerAction {
public:
    explicit BeginGridKeyIterationAction(const BeginGridKeyIterationActionDefinition &definition);

protected:
    void Start() override;

private:
    const std::unique_ptr<GridKeysModule::Iterator> iterator;
};

class NextGridKeyAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
};

class EndGridKeyIterationAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
};

// From right to left, and from the top down.
struct SortGridKeysActionDefinition final : PowerActionDefinition {
    // Has no effect.
    int32_t count = -1;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<SortGridKeysActionDefinition> type);
};
class SortGridKeysAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
};

// Drops so many from the front; all when that isn't positive.
struct ConsumeGridKeysActionDefinition final : PowerActionDefinition {
    int32_t count = -1;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<ConsumeGridKeysActionDefinition> type);
};
class ConsumeGridKeysAction final : public PowerActionOf<ConsumeGridKeysActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

}
