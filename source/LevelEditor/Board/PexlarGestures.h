#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/Component.h"
#include "MatchGame/Simulator/InputValues.h"

#include <functional>
#include <optional>

// Gestures of the mouse on a board inside the workbench: taps, double taps and swaps. A gesture only reports its cells;
// its owner decides what happens then.
namespace LevelEditor {

using MatchGame::DualVector2;

// Passes the pointer events of its object to gestures.
class PexlarEventTrigger final : public Component,
                                 public IPointerDownHandler,
                                 public IPointerUpHandler,
                                 public IPointerClickHandler,
                                 public IDragHandler {
public:
    using Entries = Signal<PexlarEventTrigger, PointerEvent &>;

    Entries PointerDown;
    Entries PointerUp;
    Entries PointerClick;
    Entries PointerDrag;

    void OnPointerDown(PointerEvent &event) override { PointerDown.RaisePresent(event); }
    void OnPointerUp(PointerEvent &event) override { PointerUp.RaisePresent(event); }
    void OnPointerClick(PointerEvent &event) override { PointerClick.RaisePresent(event); }
    void OnDrag(PointerEvent &event) override { PointerDrag.RaisePresent(event); }

    static void Describe(TypeDescription<PexlarEventTrigger> type);
};

class IPexlarGesture {
public:
    virtual ~IPexlarGesture() = default;
    // A disabled gesture reports nothing.
    virtual void SetEnabled(bool enabled) = 0;
    // Stops following the pointer.
    virtual void Dispose() = 0;
};

// The base of the gestures. T is what the gesture reports: a cell, or a pair of cells.
template <typename T>
class PexlarBasesGesture : public IPexlarGesture, public Target {
public:
    using Callback = Delegate<void(const T &value)>;

    PexlarBasesGesture(PexlarEventTrigger &eventTrigger, const Camera *camera, Callback onDetected)
        : camera(camera), eventTrigger(&eventTrigger), onDetected(std::move(onDetected)) {}

    bool Enabled() const { return enabled; }
    void SetEnabled(bool isEnabled) override { enabled = isEnabled; }
    // Removes the gesture's callbacks, so that it no longer follows the pointer.
    void Dispose() override { EndLife(); }

protected:
    static bool AreNeighbors(const Vector2Int &a, const Vector2Int &b) {
        return std::abs(a.x - b.x) + std::abs(a.y - b.y) < 2;
    }
    bool MayBegin(const PointerEvent &event) const { return enabled && event.button == PointerButton::Left; }
    // Returns whether the pointer hits anything. tile stays empty if that isn't a tile.
    bool IsHit(const PointerEvent &event, std::optional<Vector2Int> &tile) const;
    // Empty if the pointer is on no tile.
    std::optional<Vector2Int> TileUnder(const PointerEvent &event) const {
        std::optional<Vector2Int> tile;
        IsHit(event, tile);
        return tile;
    }
    void Report(const T &value) {
        startTile.reset();
        onDetected(value);
    }

    const Ref<const Camera> camera;
    const Ref<PexlarEventTrigger> eventTrigger;
    // Where the gesture in progress has begun.
    std::optional<Vector2Int> startTile;

private:
    const Callback onDetected;
    bool enabled = true;
};

class PexlarSingleTapGesture final : public PexlarBasesGesture<Vector2Int> {
public:
    PexlarSingleTapGesture(PexlarEventTrigger &eventTrigger, const Camera *camera, Callback onDetected);

private:
    void OnClick(PointerEvent &event);
};

class PexlarDoubleTapGesture final : public PexlarBasesGesture<Vector2Int> {
public:
    // In milliseconds.
    static constexpr int64_t MAX_TIME_BETWEEN_TAPS = 300;

    PexlarDoubleTapGesture(PexlarEventTrigger &eventTrigger, const Camera *camera, Callback onDetected);

private:
    void OnClick(PointerEvent &event);

    int64_t lastTimeClicked = -1;
};

// Detects a drag from one tile onto a neighbour.
class PexlarSwapBlocksGesture : public PexlarBasesGesture<DualVector2> {
public:
    PexlarSwapBlocksGesture(PexlarEventTrigger &eventTrigger, const Camera *camera, Callback onDetected);

protected:
    virtual void OnBoardPointerDown(PointerEvent &event);
    virtual void OnBoardPointerUp(PointerEvent &event);
    virtual void OnBoardPointerDrag(PointerEvent &event);

    bool IsSwap(const std::optional<Vector2Int> &tile) const {
        return startTile && tile && tile != startTile && AreNeighbors(*startTile, *tile);
    }
};

// Detects a click on one tile that is followed by a click on a neighbour. A click on a tile that breaks by a tap is
// reported as a swap with itself.
class PexlarSwapBlocksClickGesture final : public PexlarSwapBlocksGesture {
public:
    using BreaksByTap = std::function<bool(const Vector2Int &cell)>;

    PexlarSwapBlocksClickGesture(PexlarEventTrigger &eventTrigger, const Camera *camera, Callback onDetected,
                                 BreaksByTap breaksByTap)
        : PexlarSwapBlocksGesture(eventTrigger, camera, std::move(onDetected)), breaksByTap(std::move(breaksByTap)) {}

protected:
    void OnBoardPointerDown(PointerEvent &event) override;
    void OnBoardPointerUp(PointerEvent &event) override;
    // A drag is no click, so it cancels the gesture.
    void OnBoardPointerDrag(PointerEvent &event) override { startTile.reset(); }

private:
    const BreaksByTap breaksByTap;
};

// Detects two clicks, on any two tiles.
class PexlarDSwapGridPosGesture final : public PexlarBasesGesture<DualVector2> {
public:
    PexlarDSwapGridPosGesture(PexlarEventTrigger &eventTrigger, const Camera *camera, Callback onDetected);

private:
    void OnClick(PointerEvent &event);
};

}
