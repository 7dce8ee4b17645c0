#pragma once

#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Presentation/BoardParts.h"

#include "Hostside/Physics/BoxCollider.h"

#include <optional>

namespace PuzzleGame {

// Looks for one gesture in every frame, and reports it in the next tick, so that a replay can repeat it in the same
// tick. Connect it to a track of the Recorder.
class InputDetector : public SimulatedComponent, public ITicker {
public:
    static void Describe(TypeDescription<InputDetector> type);

protected:
    // The first finger, or the mouse, in this frame.
    struct Pointer {
        bool wentDown = false, isHeld = false, wentUp = false;
        // In pixels of the screen.
        Vector2 position;
    };

    // The square of the distance after which a press becomes a drag, in pixels of the screen.
    static constexpr int32_t DRAG_MAG_SQR = 400;

    static Pointer ReadPointer();
    // Nullopt without a camera.
    virtual std::optional<Ray> RayThrough(const Vector2 &position) const;
    // The first collider that is hit by the ray through this position.
    std::optional<BoxCollider::Hit> HitAt(const Vector2 &position) const;
    // The component of the first thing that is hit, or null.
    template <typename T>
    T *FindHit(const Vector2 &position) const {
        const auto hit = HitAt(position);
        return hit ? hit->collider->GetComponent<T>() : nullptr;
    }

private:
    // If null, the main camera is used.
    Ref<CameraProvider> cameraProvider;
};

// Reports at most one tap in a frame, however many ticks fall into it.
class TapDetector : public InputDetector {
protected:
    void OnUpdate() override { mayTell = true; }
    // Nullopt also if something on a canvas takes the tap.
    std::optional<Ray> RayThrough(const Vector2 &position) const override;
    // Whether a tap may be reported now. True at the first call in each frame.
    bool TakeTurn() { return std::exchange(mayTell, false); }

    // The cell on which a finger has gone down and, in this frame, up again; nullopt for a press that has become a
    // drag.
    template <typename CellAt>
    std::optional<Vector3Int> FindTap(const CellAt &cellAt) {
        const Pointer pointer = ReadPointer();
        if (pointer.wentDown) {
            startPosition = pointer.position;
            startTap = cellAt(pointer.position);
        } else if ((pointer.position - startPosition).SqrMagnitude() >= float(DRAG_MAG_SQR)) {
            startTap.reset();
        }
        return pointer.wentUp && startTap && cellAt(pointer.position) == startTap ? startTap : std::nullopt;
    }
    void ForgetPress() { startTap.reset(); }

private:
    bool mayTell = true;
    Vector2 startPosition;
    std::optional<Vector3Int> startTap;
};

// Detects a press and release on one block that can be tapped.
class BlockTapDetector final : public TapDetector {
public:
    OrderedEvent<Vector3Int> onDetected;

    void Tick(const PuzzleGame::Tick &tick) override;
    // Acts as if the block on this cell had been tapped, in the layer of `depth`.
    void Set(const Vector3Int &cell);

    static void Describe(TypeDescription<BlockTapDetector> type);

private:
    void OnUpdate() override;
    std::optional<Vector3Int> TappableCellAt(const Vector2 &position) const;

    Ref<Trait> depth, tappable;
    std::optional<Vector3Int> lastTappedCell;
};

// Detects that a block is dragged towards a neighbour, and reports the cells of both.
class BlockDragDetector final : public InputDetector {
public:
    OrderedEvent<DualVector3Int> onDetected;

    void Tick(const PuzzleGame::Tick &tick) override;
    // Acts as if the block had been dragged.
    void Set(const DualVector3Int &drag) { lastDrag = drag; }

    static void Describe(TypeDescription<BlockDragDetector> type);

protected:
    void OnDisabled() override;

private:
    void OnUpdate() override;

    int32_t dragMagSqr = DRAG_MAG_SQR;

    Vector2 startPos;
    std::optional<DualVector3Int> lastDrag;
    Ref<BlockController> startBlock;
    Vector3Int startCell;
};

}
