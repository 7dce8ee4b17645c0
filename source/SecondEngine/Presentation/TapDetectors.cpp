/*
 * Turns pointer presses into events in two stages: OnUpdate() reads the pointer and remembers what
 * was hit, and Tick() raises the event later. For single presses one optional value waits between
 * the two, so a newer hit replaces one that isn't reported yet, and Tick() leaves it waiting until
 * TakeTurn() agrees. The value is emptied before its event is raised, so a handler can already set
 * the next one. Swaps by two taps also remember the first tap from one tap to the next.
 */
#include "SecondEngine/Presentation/TapDetectors.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Events/Handlers.h"

#include <cmath>

namespace PuzzleGame {

void BlockTouchDetector::Describe(TypeDescription<BlockTouchDetector> type) {
    type.Base<InputDetector>().Fields<&BlockTouchDetector::depth, &BlockTouchDetector::onDetected>().Mark(
        Handlers<&BlockTouchDetector::Set>());
}
DESCRIBED_TYPE(BlockTouchDetector, "PuzzleGame.BlockTouchDetector")
void TileTapDetector::Describe(TypeDescription<TileTapDetector> type) {
    type.Base<InputDetector>().Fields<&TileTapDetector::depth, &TileTapDetector::OnDetected>().Mark(
        Handlers<&TileTapDetector::Set, &TileTapDetector::Reset>());
}
DESCRIBED_TYPE(TileTapDetector, "PuzzleGame.TileTapDetector")
void ControllerTapDetector::Describe(TypeDescription<ControllerTapDetector> type) {
    type.Base<InputDetector>().Fields<&ControllerTapDetector::tapBlockDefinition, &ControllerTapDetector::onDetected>();
}
DESCRIBED_TYPE(ControllerTapDetector, "PuzzleGame.ControllerTapDetector")
void BlockDoubleTapDetector::Describe(TypeDescription<BlockDoubleTapDetector> type) {
    type.Base<InputDetector>()
        .Fields<&BlockDoubleTapDetector::onFirstDetected, &BlockDoubleTapDetector::onFirstDetectedCancel,
                &BlockDoubleTapDetector::onDetected>()
        .Mark(Handlers<&BlockDoubleTapDetector::Set, &BlockDoubleTapDetector::CancelFirstDetect>());
}
DESCRIBED_TYPE(BlockDoubleTapDetector, "PuzzleGame.BlockDoubleTapDetector")

// --- Blocks and tiles ---

void BlockTouchDetector::OnUpdate() {
    TapDetector::OnUpdate();
    const Pointer pointer = ReadPointer();
    if (!pointer.wentDown || !HitAt(pointer.position))
        return;
    const auto *view = FindHit<BlockController>(pointer.position);
    // A press on something other than a block clears the waiting cell, while a press that hits
    // nothing keeps it.
    lastTappedCell = view ? std::optional(view->ViewCell()) : std::nullopt;
}

void BlockTouchDetector::Set(const Vector3Int &cell) {
    lastTappedCell = Vector3Int(cell.x, cell.y, depth ? depth->DefaultValue() : 0);
}

void BlockTouchDetector::Tick(const PuzzleGame::Tick &) {
    if (lastTappedCell && TakeTurn())
        onDetected.Invoke(*std::exchange(lastTappedCell, std::nullopt));
}

void TileTapDetector::OnUpdate() {
    TapDetector::OnUpdate();
    const Pointer pointer = ReadPointer();
    const std::optional<Ray> ray = pointer.wentDown ? RayThrough(pointer.position) : std::nullopt;
    if (!ray)
        return;
    // Searches all hits for the tile. The nearest hit may be a view that covers several cells, which doesn't tell the
    // tapped one.
    for (const BoxCollider::Hit &hit : BoxCollider::RaycastAll(*ray)) {
        if (const auto *tile = hit.collider->GetComponent<Reference::TileView>()) {
            lastTappedTile = tile->GridKey;
            return;
        }
    }
    // Something was hit, but no tile, so the waiting tile is dropped. A press that hits nothing at
    // all leaves it.
    if (HitAt(pointer.position))
        Reset();
}

void TileTapDetector::Tick(const PuzzleGame::Tick &) {
    if (!lastTappedTile || !TakeTurn())
        return;
    const Vector2Int key = *std::exchange(lastTappedTile, std::nullopt);
    // The key has only x and y: (3, 5) with a null `depth` is reported as (3, 5, 0).
    OnDetected.Invoke({key.x, key.y, depth ? depth->DefaultValue() : 0});
}

void ControllerTapDetector::OnUpdate() {
    TapDetector::OnUpdate();
    const Pointer pointer = ReadPointer();
    if (!pointer.wentDown)
        return;
    auto *view = FindHit<BlockController>(pointer.position);
    // A press on any other block leaves a controller that already waits. The block is tested
    // before its definition is read, as a view may have none.
    if (view && view->Block() && view->Block().Definition() == tapBlockDefinition)
        lastTappedBlockController = view;
}

void ControllerTapDetector::Tick(const PuzzleGame::Tick &) {
    if (lastTappedBlockController && TakeTurn())
        onDetected.Invoke(std::exchange(lastTappedBlockController, nullptr));
}

// --- Swaps by two taps ---

void BlockDoubleTapDetector::OnUpdate() {
    TapDetector::OnUpdate();
    // While a swap waits for Tick(), no taps are read, so they can't overwrite it.
    if (lastDrag)
        return;
    const auto tap = FindTap([this](const Vector2 &position) {
        const auto *view = FindHit<BlockController>(position);
        return view ? std::optional(view->ViewCell()) : std::nullopt;
    });
    if (tap)
        OnTap(*tap);
}

// After a first tap on (2, 3, 0), a tap on (3, 3, 0) gives the way (1, 0, 0), whose length 1 makes
// a swap. A tap on (3, 4, 0) has length 2 and becomes the new first tap, without a cancel event
// for the old one. The same goes for a tap on another layer.
void BlockDoubleTapDetector::OnTap(const Vector3Int &cell) {
    const Vector3Int way = firstTap ? cell - *firstTap : Vector3Int();
    if (firstTap == cell) {
        CancelFirstDetect();
    } else if (firstTap && std::abs(way.x) + std::abs(way.y) == 1 && way.z == 0) {
        lastDrag = {*firstTap, cell};
        firstTap.reset();
    } else {
        firstTap = pendingFirstDetected = cell;
    }
}

void BlockDoubleTapDetector::OnDisabled() {
    ForgetPress();
    lastDrag.reset();
    pendingFirstDetected.reset();
    pendingFirstDetectedCancel = false;
    // Raised at once instead of queued, because the flags for Tick() have just been cleared.
    if (std::exchange(firstTap, std::nullopt))
        onFirstDetectedCancel.Invoke();
}

void BlockDoubleTapDetector::CancelFirstDetect() {
    firstTap.reset();
    pendingFirstDetectedCancel = true;
}

void BlockDoubleTapDetector::Tick(const PuzzleGame::Tick &) {
    if (TakeTurn()) {
        // The cancel goes out first, so that when one block is deselected and another chosen
        // between two turns, listeners hear of the new choice last.
        if (std::exchange(pendingFirstDetectedCancel, false))
            onFirstDetectedCancel.Invoke();
        if (pendingFirstDetected)
            onFirstDetected.Invoke(*std::exchange(pendingFirstDetected, std::nullopt));
    }
    // A swap doesn't wait for a turn, unlike the events of the first tap.
    if (lastDrag)
        onDetected.Invoke(*std::exchange(lastDrag, std::nullopt));
}

}
