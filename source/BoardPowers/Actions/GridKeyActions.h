#pragma once

#include "BoardPowers/Actions/PowerAction.h"
#include "BoardPowers/Modules/GridKeysModule.h"

// Actions that iterate over the power's list of cells, or change it. All complete at once.
namespace BoardPowers {

// Starts an iteration: each cell of the list becomes the current one in turn.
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

// Sorts the cells from right to left, and from top to bottom within a column.
struct SortGridKeysActionDefinition final : PowerActionDefinition {
    // Files may set this, but it has no effect: all cells are sorted.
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

// Removes `count` cells from the front of the power's list, or all if `count` isn't positive.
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
