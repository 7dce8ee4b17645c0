/*
 * Turns touches into taps and drags on blocks in two stages. The per-frame update reads the
 * pointer, casts a ray into the scene and stores a finished gesture; the next tick takes it out
 * and raises the event. The Set methods fill the same stored value, so a gesture that is fed in
 * takes the same path through the tick as one made by a finger.
 */
#include "SecondEngine/Presentation/InputDetectors.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Window/Input.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"

#include <cmath>

namespace PuzzleGame {

void InputDetector::Describe(TypeDescription<InputDetector> type) {
    type.Base<SimulatedComponent>().Abstract().Fields<&InputDetector::cameraProvider>();
}
DESCRIBED_TYPE(InputDetector, "PuzzleGame.InputDetector")
void BlockTapDetector::Describe(TypeDescription<BlockTapDetector> type) {
    type.Base<InputDetector>()
        .Fields<&BlockTapDetector::depth, &BlockTapDetector::tappable, &BlockTapDetector::onDetected>()
        .Mark(Handlers<&BlockTapDetector::Set>());
}
DESCRIBED_TYPE(BlockTapDetector, "PuzzleGame.BlockTapDetector")
void BlockDragDetector::Describe(TypeDescription<BlockDragDetector> type) {
    type.Base<InputDetector>().Fields<&BlockDragDetector::dragMagSqr, &BlockDragDetector::onDetected>().Mark(
        Handlers<&BlockDragDetector::Set>());
}
DESCRIBED_TYPE(BlockDragDetector, "PuzzleGame.BlockDragDetector")

InputDetector::Pointer InputDetector::ReadPointer() {
    // Without a touch all three flags stay false, which counts neither as a press nor as a
    // release.
    if (Input::Touches().empty())
        return {.position = Input::PointerPosition()};
    const Touch &touch = Input::Touches().front();
    const bool wentUp = touch.phase == TouchPhase::Ended;
    // A touch that has just begun counts as held too. A cancelled one sets no flag, so a drag in
    // progress is dropped.
    return {touch.phase == TouchPhase::Began, !wentUp && touch.phase != TouchPhase::Canceled, wentUp, touch.position};
}

std::optional<Ray> InputDetector::RayThrough(const Vector2 &position) const {
    const Camera *camera = cameraProvider ? cameraProvider->Camera() : Camera::Main();
    return camera ? std::optional(camera->ScreenPointToRay(position)) : std::nullopt;
}

std::optional<BoxCollider::Hit> InputDetector::HitAt(const Vector2 &position) const {
    // RayThrough is virtual, so the canvas check of the tap detectors also applies to hits found
    // through here.
    const std::optional<Ray> ray = RayThrough(position);
    return ray ? BoxCollider::Raycast(*ray) : std::nullopt;
}

// --- Taps ---

std::optional<Ray> TapDetector::RayThrough(const Vector2 &position) const {
    return EventSystem::TakesTouchAt(position) ? std::nullopt : InputDetector::RayThrough(position);
}

std::optional<Vector3Int> BlockTapDetector::TappableCellAt(const Vector2 &position) const {
    const auto *view = FindHit<BlockController>(position);
    return view && view->Block() && view->Block().GetTraitBool(tappable) ? std::optional(view->ViewCell())
                                                                         : std::nullopt;
}

void BlockTapDetector::OnUpdate() {
    // Renews the turn for this frame; without it TakeTurn would succeed only once.
    TapDetector::OnUpdate();
    if (const auto cell = FindTap([this](const Vector2 &position) { return TappableCellAt(position); }))
        lastTappedCell = cell;
}

void BlockTapDetector::Set(const Vector3Int &cell) {
    // The layer of the given cell is replaced: with a default value of 1, cell (2, 5, 7) becomes
    // (2, 5, 1).
    const Vector3Int place{cell.x, cell.y, depth ? depth->DefaultValue() : 0};
    const Block block = Simulator().GetBlock(place);
    if (block && block.GetTraitBool(tappable))
        lastTappedCell = place;
}

void BlockTapDetector::Tick(const PuzzleGame::Tick &) {
    // The cell is tested first, so a tick without a tap does not use up the frame's turn.
    if (lastTappedCell && TakeTurn())
        onDetected.Invoke(*std::exchange(lastTappedCell, std::nullopt));
}

// --- Drags ---

void BlockDragDetector::OnUpdate() {
    // While a drag waits for its tick, further input is ignored so that nothing overwrites it.
    if (lastDrag)
        return;
    const Pointer pointer = ReadPointer();
    if (!startBlock) {
        if (!pointer.wentDown)
            return;
        startPos = pointer.position;
        startBlock = FindHit<BlockController>(pointer.position);
        if (startBlock)
            startCell = startBlock->ViewCell();
        return;
    }
    // A drag also counts in the frame in which the finger goes up, since a quick flick may be over by then.
    const Vector2 way = pointer.position - startPos;
    // The longer axis decides, and a tie goes to y. From cell (3, 4), a way of (25, -10) has the
    // square 725, which passes the default of 400, and leads to (4, 4).
    if ((pointer.isHeld || pointer.wentUp) && startBlock->ViewCell() == startCell &&
        way.SqrMagnitude() >= float(dragMagSqr)) {
        Vector3Int target = startCell;
        if (std::abs(way.x) > std::abs(way.y))
            target.x += way.x > 0 ? 1 : -1;
        else
            target.y += way.y > 0 ? 1 : -1;
        lastDrag = {startCell, target};
    } else if (!pointer.isHeld) {
        startBlock = nullptr;
    }
}

// Forgets a waiting drag as well, so it is not reported after the detector is enabled again.
void BlockDragDetector::OnDisabled() {
    startBlock = nullptr;
    lastDrag.reset();
}

void BlockDragDetector::Tick(const PuzzleGame::Tick &) {
    if (!lastDrag)
        return;
    const DualVector3Int drag = *std::exchange(lastDrag, std::nullopt);
    // Ends the press, so the finger has to go down again before another drag can be found.
    startBlock = nullptr;
    onDetected.Invoke(drag);
}

}
