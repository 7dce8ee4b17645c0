#pragma once

#include "BoardPowers/Actions/PowerAction.h"

#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/ShapeModel.h"
#include "MatchGame/Effects/EffectDefinition.h"

// Actions that change the board. They complete at once; what they ask for happens in the next turn, so a
// ResolveBoardAction follows them in the tree.
namespace BoardPowers {

class BoardChangeAction : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    // Has the board apply this to the cells.
    void AskFor(GridKeys gridKeys);
};

// An effect on the current cell.
struct EffectorActionDefinition : PowerActionDefinition {
    Ref<MatchGame::BoardDepthId> depthId;
    Ref<MatchGame::EffectDefinition> effectDefinition;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<EffectorActionDefinition> type);
};
class EffectorAction : public PowerActionOf<EffectorActionDefinition, BoardChangeAction> {
public:
    using PowerActionOf::PowerActionOf;

    bool Apply(const GridKeys &gridKeys, MatchGame::BoardModel &board, MatchGame::Simulator &simulator,
               MatchGame::Queue &queue) override;

protected:
    void Start() override;

    // One firing at several cells: what it has done so far.
    struct Firing {
        MatchGame::Simulator &simulator;
        MatchGame::Queue &queue;
        MatchGame::EffectCall::Memory memory = {};
        bool hasHit = false;

        // Whoever wants no commands learns from this what they would tell.
        bool HasChanged() const { return queue.IsWanted() ? !queue.IsEmpty() : hasHit; }
    };
    int Depth() const { return MatchGame::DepthOf(definition.depthId); }
    void Hit(const Vector3Int &cubeKey, uint32_t delay, Firing &firing) const;
    // Only where there is a block.
    void HitBlock(const Vector3Int &cubeKey, Firing &firing) const;
};

// One cell after another in a straight line from the current one, up to the last that the board has.
struct LineEffectorActionDefinition final : EffectorActionDefinition {
    // From cell to cell; (0, 0) hits only the current one.
    Vector2Int direction{1, 0};
    // What flies along, as the board's handler of fireworks lists it; -1 for none.
    int32_t fireworkIndex = -1;
    Vector2Int fireworkStartOffset;
    // In milliseconds.
    uint32_t delayInterval = 0;
    // Else the line begins at the current cell.
    bool fullLine = true;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<LineEffectorActionDefinition> type);
};
class LineEffectorAction final : public PowerActionOf<LineEffectorActionDefinition, EffectorAction> {
public:
    using PowerActionOf::PowerActionOf;

    bool Apply(const GridKeys &gridKeys, MatchGame::BoardModel &board, MatchGame::Simulator &simulator,
               MatchGame::Queue &queue) override;
};

// All cells of a shape around the current one.
struct ShapeEffectorActionDefinition final : EffectorActionDefinition {
    MatchGame::ShapeModel shape;
    // What is shown with it, as the board's handler of views lists it; -1 for none.
    int32_t viewIndex = -1;
    Vector2Int viewOffset;
    bool centerView = false;
    bool waitForAnimationComplete = false;
    // In milliseconds.
    uint32_t viewDelay = 0;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<ShapeEffectorActionDefinition> type);
};
class ShapeEffectorAction final : public PowerActionOf<ShapeEffectorActionDefinition, EffectorAction> {
public:
    using PowerActionOf::PowerActionOf;

    bool Apply(const GridKeys &gridKeys, MatchGame::BoardModel &board, MatchGame::Simulator &simulator,
               MatchGame::Queue &queue) override;
};

// The player's move with the current cell and the next one. It costs a move as any other.
class SwapBlocksAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
};

// The blocks of the current cell and the next one change places, whatever comes of it.
struct ViewSwapActionDefinition final : PowerActionDefinition {
    // What carries them, as the board's handler of such swaps lists it; -1 for none.
    int32_t viewIndex = -1;
    Ref<MatchGame::BoardDepthId> depthId;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<ViewSwapActionDefinition> type);
};
class ViewSwapAction final : public PowerActionOf<ViewSwapActionDefinition, BoardChangeAction> {
public:
    using PowerActionOf::PowerActionOf;

    bool Apply(const GridKeys &gridKeys, MatchGame::BoardModel &board, MatchGame::Simulator &simulator,
               MatchGame::Queue &queue) override;

protected:
    void Start() override;
};

}
