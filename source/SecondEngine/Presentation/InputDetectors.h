#pragma once

#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Presentation/BoardParts.h"

#include "Hostside/Physics/BoxCollider.h"

#include <optional>

namespace PuzzleGame {

// Looks for one gesture in every frame and keeps what it means until the next tick, so that input comes between steps
// of the simulation, live as in a replay. Wire it to a track of the recorder.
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

    // The square of how far a finger goes until it drags, in pixels of the screen.
    static constexpr int32_t DRAG_MAG_SQR = 400;

    static Pointer ReadPointer();
    // None without a camera.
    std::optional<Ray> RayThrough(const Vector2 &position) const;
    // The first thing on the ray's way.
    std::optional<BoxCollider::Hit> HitAt(const Vector2 &position) const;
    // None where that is something else, or nothing.
    template <typename T>
    T *FindHit(const Vector2 &position) const {
        const auto hit = HitAt(position);
        return hit ? hit->collider->GetComponent<T>() : nullptr;
    }

private:
    // Without one it is the main camera.
    Ref<CameraProvider> cameraProvider;
};

// Tells at most one tap in a frame, however many ticks fall into it.
class TapDetector : public InputDetector {
protected:
    void OnUpdate() override { mayTell = true; }
    // Whether what waits may be told now.
    bool TakeTurn() { return std::exchange(mayTell, false); }

    // The cell on which a finger has gone down and, in this frame, up again; none for a press that has become a drag.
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

// A press and release on one block that can be tapped.
class BlockTapDetector final : public TapDetector {
public:
    OrderedEvent<Vector3Int> onDetected;

    void Tick(const PuzzleGame::Tick &tick) override;
    // As if it had been tapped. The layer is the trait's.
    void Set(const Vector3Int &cell);

    static void Describe(TypeDescription<BlockTapDetector> type);

private:
    void OnUpdate() override;
    std::optional<Vector3Int> TappableCellAt(const Vector2 &position) const;

    Ref<Trait> depth, tappable;
    std::optional<Vector3Int> lastTappedCell;
};

// A block is dragged towards a neighbour: the cells of both.
class BlockDragDetector final : public InputDetector {
public:
    OrderedEvent<DualVector3Int> onDetected;

    void Tick(const PuzzleGame::Tick &tick) override;
    // As if it had been dragged.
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
