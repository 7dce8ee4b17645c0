#pragma once

#include "BoardPowers/Actions/PowerAction.h"

#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Board/ShapeModel.h"
#include "MatchGame/Effects/EffectDefinition.h"

// Actions that change the board. They complete at once, but the change only happens in the next turn: let a
// ResolveBoardAction follow them in the tree.
namespace BoardPowers {

class BoardChangeAction : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    // Makes the next turn apply this action to the cells.
    void AskFor(GridKeys gridKeys);
};

// Applies an effect to the current cell.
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

    // What all hits of one application of the effect share.
    struct Firing {
        MatchGame::Simulator &simulator;
        MatchGame::Queue &queue;
        MatchGame::EffectCall::Memory memory = {};
        bool hasHit = false;

        // Whether anything has changed. A queue that takes no commands always stays empty, so hasHit is returned for
        // it.
        bool HasChanged() const { return queue.IsWanted() ? !queue.IsEmpty() : hasHit; }
    };
    int Depth() const { return MatchGame::DepthOf(definition.depthId); }
    void Hit(const Vector3Int &cubeKey, uint32_t delay, Firing &firing) const;
    // Applies the effect if there is a block on the cell.
    void HitBlock(const Vector3Int &cubeKey, Firing &firing) const;
};

// Applies the effect to one cell after another in a straight line through the current one, up to the edge of the board.
struct LineEffectorActionDefinition final : EffectorActionDefinition {
    // The step from cell to cell; (0, 0) only hits the current one.
    Vector2Int direction{1, 0};
    // The view that flies along the line, by its index in the board's ShowFirework handler; -1 for none.
    int32_t fireworkIndex = -1;
    Vector2Int fireworkStartOffset;
    // In milliseconds.
    uint32_t delayInterval = 0;
    // Whether the line runs from edge to edge of the board, instead of beginning at the current cell.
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

// Applies the effect to all cells of a shape around the current cell.
struct ShapeEffectorActionDefinition final : EffectorActionDefinition {
    MatchGame::ShapeModel shape;
    // A view to show, by its index in the board's ShowView handler; -1 for none.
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

// Swaps the blocks of the current cell and the next one in the power's list, as the player does. It costs a move like
// any other swap.
class SwapBlocksAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
};

// Swaps the blocks of the current cell and the next one in the power's list, even if this makes no match.
struct ViewSwapActionDefinition final : PowerActionDefinition {
    // The view that carries the blocks, by its index in the board's ViewSwapBlock handler; -1 for none.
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
