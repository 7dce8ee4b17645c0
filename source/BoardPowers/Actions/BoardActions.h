#pragma once

#include "BoardPowers/Actions/PowerAction.h"

namespace MatchGame {
class MechanicDefinition;
}

// Actions that choose cells, take the player's input for the power, and start turns. Only those about turns can wait;
// the others complete at once.
namespace BoardPowers {

// Adds cells to the power's targets. The targeting module finds them, and limits their number.
class GatherTargetsAction final : public PowerAction {
public:
    using PowerAction::PowerAction;

protected:
    void Start() override;
};

enum class BoardPosition : int32_t {
    Center,
    TopLeft,
    TopCenter,
    TopRight,
    RightCenter,
    BottomRight,
    BottomCenter,
    BottomLeft,
    LeftCenter
};

// Adds the cell at boardPosition, moved by offset, to the power's cells.
struct PredefinedTargetActionDefinition final : PowerActionDefinition {
    BoardPosition boardPosition = BoardPosition::Center;
    Vector2Int offset;

    // Returns the cell at this position on a board of this size. The definition's offset isn't added.
    static Vector2Int CellOf(BoardPosition position, const Vector2Int &gridSize);

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<PredefinedTargetActionDefinition> type);
};
class PredefinedTargetAction final : public PowerActionOf<PredefinedTargetActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

// Adds a fixed cell to the power's cells.
struct DefinedLocationActionDefinition final : PowerActionDefinition {
    Vector2Int gridKey;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<DefinedLocationActionDefinition> type);
};
class DefinedLocationAction final : public PowerActionOf<DefinedLocationActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

// Stops the player from using any other power, or allows it again.
struct BlockPowerInputActionDefinition final : PowerActionDefinition {
    bool blockInput = false;
    // Whether the player can still use this power while it blocks the others.
    bool selfLockBypass = true;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<BlockPowerInputActionDefinition> type);
};
class BlockPowerInputAction final : public PowerActionOf<BlockPowerInputActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

// Waits until the current turn has been displayed.
struct OnBoardResolveCompleteActionDefinition final : PowerActionDefinition {
    // If no turn is running: true completes at once, false waits for the next one.
    bool skipNotResolving = true;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<OnBoardResolveCompleteActionDefinition> type);
};
class OnBoardResolveAction final : public PowerActionOf<OnBoardResolveCompleteActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
    void Stop() override;

private:
    void OnBoardResolve(bool success);
};

// Starts a turn, in which the board applies what the power's previous actions have asked for.
struct ResolveBoardActionDefinition final : PowerActionDefinition {
    bool waitForResolveComplete = true;
    // If set, only this mechanic is applied, not a whole turn.
    Ref<MatchGame::MechanicDefinition> mechanicDefinition;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<ResolveBoardActionDefinition> type);
};
class ResolveBoardAction final : public PowerActionOf<ResolveBoardActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

}
