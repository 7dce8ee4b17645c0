#pragma once

#include "BoardPowers/Actions/PowerAction.h"

namespace MatchGame {
class MechanicDefinition;
}

// Actions that choose cells, take the player's input for the power, and have turns played. All but the two that say so
// complete at once.
namespace BoardPowers {

// Adds the cells that the power's targeting module finds, as many as that wants.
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

// Adds a cell that every board has.
struct PredefinedTargetActionDefinition final : PowerActionDefinition {
    BoardPosition boardPosition = BoardPosition::Center;
    Vector2Int offset;

    // On a board of that size, without the offset.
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

// Adds this cell.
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

// Takes the player's input for this power, or gives it back.
struct BlockPowerInputActionDefinition final : PowerActionDefinition {
    bool blockInput = false;
    // The power itself may be used meanwhile.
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

// Waits until the present turn has been shown.
struct OnBoardResolveCompleteActionDefinition final : PowerActionDefinition {
    // Else it waits for the next one where there is none.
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

// Has a turn played, in which the board does what the power's other actions have asked for.
struct ResolveBoardActionDefinition final : PowerActionDefinition {
    bool waitForResolveComplete = true;
    // Only this rule, in place of a whole turn.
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
