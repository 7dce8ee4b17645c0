#pragma once

#include "BoardPowers/Actions/PowerAction.h"

#include "Engine/Utilities/Counter.h"
#include "MatchGame/Presentation/Input/Gestures.h"

// Actions that wait for the player's finger. Blind play has none, so there they complete at once.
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
    // Whether that was the last one.
    bool Consume(int32_t number);
    void CountGesture();
    // Keeps a cell that was touched; false when the power doesn't take it.
    bool Keep(const Vector2Int &gridKey) const;

    bool HasPlayer() const;
    // Menus and popups lie over the board, and a gesture there isn't meant for it.
    bool IsBoardOpen() const;
    // None where the manager has no frames.
    Norvex::IUpdater *Updater() const;

private:
    Norvex::Counter counter;
};

// Taps on tiles that the power takes.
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

// Pieces that are dragged towards a neighbour. The power keeps both cells.
struct GestureSwapBlocksActionDefinition final : GestureActionDefinition {
    // In pixels of the screen. The board's own swaps take 20.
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

// Taps on something that the power shows. Without that it completes at once.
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
