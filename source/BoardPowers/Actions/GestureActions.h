#pragma once

#include "BoardPowers/Actions/PowerAction.h"

#include "Engine/Utilities/Counter.h"
#include "MatchGame/Presentation/Input/Gestures.h"

// Actions that wait for the player's finger. On boards without views there is no player, so they complete at once.
namespace BoardPowers {

struct GestureActionDefinition : PowerActionDefinition {
    int32_t count = 1;
    static void Describe(TypeDescription<GestureActionDefinition> type);
};
class GestureAction : public PowerAction {
public:
    explicit GestureAction(const GestureActionDefinition &definition)
        : PowerAction(definition), counter(definition.count) {}

    bool isGestureComplete() const { return counter.IsEmpty(); }

protected:
    void Start() override { counter.Reset(); }
    void Stop() override { counter.Reset(); }
    // Counts this many gestures. Returns whether no more are needed.
    bool Consume(int32_t number);
    void CountGesture();
    // Adds a touched cell to the power's cells. Returns false if it isn't accepted.
    bool Keep(const Vector2Int &gridKey) const;

    bool HasPlayer() const;
    // False while menus or popups cover the board, since gestures there aren't meant for it.
    bool IsBoardOpen() const;
    // Null if the manager has no UpdateModule.
    Norvex::IUpdater *Updater() const;

private:
    Norvex::Counter counter;
};

// Waits for taps on tiles that the power accepts.
struct GestureTapActionDefinition final : GestureActionDefinition {
    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<GestureTapActionDefinition> type);
};
class GestureTapAction final : public PowerActionOf<GestureTapActionDefinition, GestureAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
    void Stop() override;

private:
    void OnGesture(const Vector2Int &gridKey);

    std::unique_ptr<MatchGame::TileTap> tileTap;
};

// Waits for pieces to be dragged towards a neighbour. Both cells are added to the power's cells.
struct GestureSwapBlocksActionDefinition final : GestureActionDefinition {
    // How far a piece must be dragged, in pixels of the screen. With the default, any movement is enough; normal swaps
    // on the board need 20.
    float reqMagnitudeForSwap = 0.075f;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<GestureSwapBlocksActionDefinition> type);
};
class GestureSwapBlocksAction final : public PowerActionOf<GestureSwapBlocksActionDefinition, GestureAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
    void Stop() override;

private:
    void OnSwapGesture(const MatchGame::DualVector2 &cells);

    std::unique_ptr<MatchGame::SwapBlocks> gesture;
};

// Waits for taps on one of the power's views. Completes at once if the view isn't shown.
struct GestureTapPowerViewActionDefinition final : GestureActionDefinition {
    Ref<PowerViewId> viewId;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<GestureTapPowerViewActionDefinition> type);
};
class GestureTapPowerViewAction final : public PowerActionOf<GestureTapPowerViewActionDefinition, GestureAction> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
    void Stop() override;

private:
    void OnViewGesture(const Ref<Norvex::View> &view);

    std::unique_ptr<MatchGame::ViewTap> viewTap;
};

}
