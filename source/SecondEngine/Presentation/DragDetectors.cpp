/*
 * Turns pointer input into drags between blocks or tiles, and into picking up and dropping blocks.
 * OnUpdate() reads the pointer and notes what happened; Tick() takes the notes, moves the held
 * view and raises the events. Until that tick, a finding waits in lastDrag or in the flags
 * started, updated and ended. HoldDetector has the shared course of a pick-up, and its subclasses
 * decide what may be held, where it drops and what follows.
 */
#include "SecondEngine/Presentation/DragDetectors.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Transform.h"
#include "SecondEngine/Breaking/DragDropMechanic.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Workshop/CollectionContainerMechanic.h"

#include <algorithm>
#include <cmath>

namespace PuzzleGame {

void LineDragDetector::Describe(TypeDescription<LineDragDetector> type) {
    type.Base<InputDetector>()
        .Fields<&LineDragDetector::squareMagMax, &LineDragDetector::onDetected, &LineDragDetector::dragEnded>()
        .Mark(Handlers<&LineDragDetector::Set, &LineDragDetector::SetEnd>());
}
DESCRIBED_TYPE(LineDragDetector, "PuzzleGame.LineDragDetector")
void TileDragDetector::Describe(TypeDescription<TileDragDetector> type) {
    type.Base<InputDetector>().Fields<&TileDragDetector::depth, &TileDragDetector::onDetected>().Mark(
        Handlers<&TileDragDetector::Set>());
}
DESCRIBED_TYPE(TileDragDetector, "PuzzleGame.TileDragDetector")
void HoldDetector::Describe(TypeDescription<HoldDetector> type) { type.Base<InputDetector>().Abstract(); }
DESCRIBED_TYPE(HoldDetector, "PuzzleGame.HoldDetector")
void DragDropDetector::Describe(TypeDescription<DragDropDetector> type) {
    type.Base<HoldDetector>()
        .Fields<&DragDropDetector::dragDropMechanic, &DragDropDetector::onDrag, &DragDropDetector::onValidDrop,
                &DragDropDetector::onInvalidDrop>();
}
DESCRIBED_TYPE(DragDropDetector, "PuzzleGame.DragDropDetector")
void CollectDragDropDetector::Describe(TypeDescription<CollectDragDropDetector> type) {
    using Self = CollectDragDropDetector;
    type.Base<HoldDetector>()
        .Fields<&Self::collectionContainerMechanic, &Self::dragBlockDefinition, &Self::dropBlockDefinition,
                &Self::dropIgnoreBlockDefinitions, &Self::onValidDropForController>()
        .Mark(Handlers<&Self::ForceDrop>());
}
DESCRIBED_TYPE(CollectDragDropDetector, "PuzzleGame.CollectDragDropDetector")

// --- Line drags ---

void LineDragDetector::OnUpdate() {
    if (lastDrag)
        return;
    const Pointer pointer = ReadPointer();
    if (!startBlock) {
        if (pointer.wentDown)
            startBlock = FindHit<BlockController>(pointer.position);
        return;
    }
    if (!pointer.isHeld) {
        ended = true;
        return;
    }
    auto *hit = FindHit<BlockController>(pointer.position);
    if (!hit || hit == startBlock.Get())
        return;
    // The x and y of the ray's origin stand for the pointer's place. The limit is for the squared
    // distance, so 0.25 allows 0.5 units. Steps may be diagonal: from (2, 2) the cell (3, 3) can
    // be reached, but (4, 2) can't.
    const Vector3 distance = hit->GetTransform()->Position() - RayThrough(pointer.position)->origin;
    const Vector3Int from = startBlock->ViewCell(), to = hit->ViewCell();
    if (Vector2(distance.x, distance.y).SqrMagnitude() > squareMagMax || std::abs(to.x - from.x) > 1 ||
        std::abs(to.y - from.y) > 1)
        return;
    lastDrag = {from, to};
    // The next step starts from here, so a drag over A, B and C gives A to B and then B to C.
    startBlock = hit;
}

// The last step is passed on before the end is announced. A press and release on a block without a
// step raises dragEnded too.
void LineDragDetector::Tick(const PuzzleGame::Tick &) {
    if (lastDrag)
        onDetected.Invoke(*std::exchange(lastDrag, std::nullopt));
    if (!std::exchange(ended, false))
        return;
    startBlock = nullptr;
    dragEnded.Invoke();
}

// --- Tile drags ---

void TileDragDetector::OnUpdate() {
    if (lastDrag)
        return;
    const Pointer pointer = ReadPointer();
    if (!pointer.wentDown && !(startKey && pointer.isHeld))
        return;
    const auto hit = HitAt(pointer.position);
    const auto *tile = hit ? hit->collider->GetComponent<Reference::TileView>() : nullptr;
    if (pointer.wentDown && hit) {
        startPoint = hit->point;
        startKey = tile ? std::optional(tile->GridKey) : std::nullopt;
        return;
    }
    if (!startKey || !tile || tile->GridKey == *startKey)
        return;
    const Vector3 way = hit->point - startPoint;
    const int32_t layer = depth ? depth->DefaultValue() : 0;
    const Vector3Int from{startKey->x, startKey->y, layer};
    Vector3Int to = from;
    // The longer part of the way picks the axis, and the target is the next cell on it, however
    // far the pointer went. From (2, 2) to the tile (4, 3), with a way of (1.8, 0.9), the target
    // is (3, 2).
    if (std::abs(way.x) > std::abs(way.y))
        to.x += from.x < tile->GridKey.x ? 1 : -1;
    else
        to.y += from.y < tile->GridKey.y ? 1 : -1;
    lastDrag = {from, to};
}

void TileDragDetector::Tick(const PuzzleGame::Tick &) {
    if (!lastDrag)
        return;
    // Without a start the rest of this press is ignored, so a press gives one drag at most.
    startKey.reset();
    onDetected.Invoke(*std::exchange(lastDrag, std::nullopt));
}

// --- Picking up and dropping ---

void HoldDetector::OnUpdate() {
    const Pointer pointer = ReadPointer();
    const std::optional<Ray> ray = RayThrough(pointer.position);
    if (!ray)
        return;
    if (!held) {
        auto *hit = pointer.wentDown ? FindHit<BlockController>(pointer.position) : nullptr;
        if (!hit || !hit->Block() || !MayHold(*hit))
            return;
        held = hit;
        rayOrigin = ray->origin;
        started = true;
    } else if (pointer.isHeld) {
        // Measured from the ray at the press and not from the last frame, so it doesn't matter how
        // many frames pass between two ticks.
        way = ray->origin - rayOrigin;
        updated = true;
    } else if (!ended) {
        // The drop is looked up in the first frame after the release. The flag keeps later frames
        // from replacing it before the tick.
        FindDrop(pointer.position);
        ended = true;
    }
}

void HoldDetector::SetHeld(bool isHeld) const {
    held->SetEnableUpdatePosition(!isHeld);
    // Lets rays pass through the held block, to what lies below.
    if (auto *collider = held->GetComponent<BoxCollider>())
        collider->SetEnabled(!isHeld);
}

void HoldDetector::PutBack() {
    // While started is set, Tick() hasn't lifted the view yet, so startPosition doesn't belong to
    // this pick-up and must not be used. This has to be found out before the flags are cleared.
    const bool isLifted = held && !started;
    started = updated = ended = false;
    if (isLifted) {
        held->GetTransform()->SetPosition(startPosition);
        SetHeld(false);
    }
    held = nullptr;
}

void HoldDetector::Tick(const PuzzleGame::Tick &) {
    if (!held) {
        started = updated = ended = false;
        return;
    }
    if (std::exchange(started, false)) {
        startPosition = held->GetTransform()->Position();
        SetHeld(true);
        // Movement noted before the lift can be dropped, since the next way is measured from the
        // press again.
        updated = false;
        OnPickedUp(*held);
    }
    if (std::exchange(updated, false) && held)
        held->GetTransform()->SetPosition(startPosition + way);
    if (std::exchange(ended, false) && held) {
        // PutBack() clears held, so a copy is kept. It runs first, so that OnDropped() finds the
        // view back at its start with its collider on.
        const Ref<BlockController> dropped = held;
        PutBack();
        OnDropped(*dropped);
    }
}

// --- Dropping onto tiles ---

bool DragDropDetector::MayHold(const BlockController &controller) const {
    return dragDropMechanic->IsValidDrag(controller.ViewCell());
}

void DragDropDetector::FindDrop(const Vector2 &position) { dropTileView = FindHit<Reference::TileView>(position); }

void DragDropDetector::OnDropped(BlockController &) {
    if (const Ref<Reference::TileView> tile = std::exchange(dropTileView, nullptr))
        onValidDrop.Invoke(tile->GridKey);
    else
        onInvalidDrop.Invoke();
}

// --- Dropping into containers ---

bool CollectDragDropDetector::MayHold(const BlockController &controller) const {
    return controller.Block().Definition() == dragBlockDefinition;
}

void CollectDragDropDetector::FindDrop(const Vector2 &position) {
    dropContainerBlockController = nullptr;
    // OnUpdate() has already got a ray for this position, so the result can be dereferenced. The
    // loop doesn't stop at a match: of several suitable containers, the last in the list of hits
    // counts.
    for (const BoxCollider::Hit &hit : BoxCollider::RaycastAll(*RayThrough(position))) {
        auto *container = hit.collider->GetComponent<ContainerBlockController>();
        if (!container || !container->Block() || container->Block().Definition() != dropBlockDefinition ||
            std::ranges::count(dropIgnoreBlockDefinitions, container->Block().Definition()) > 0)
            continue;
        dropContainerBlockController = container;
        // Local to the container's contents, since OnDropped() rounds it to a cell there: (1.4,
        // 2.6) becomes (1, 3), and a half goes to the even number.
        localHitPoint = container->ContentView()->GetTransform()->InverseTransformPoint(hit.point);
    }
}

void CollectDragDropDetector::OnDropped(BlockController &dropped) {
    // The target is reset even if its container is full, since the next drop has a target of its own.
    const Ref<ContainerBlockController> target = std::exchange(dropContainerBlockController, nullptr);
    // The search starts at the parent, so that the dropped view isn't taken for its own container.
    const Transform *above = dropped.GetTransform()->Parent();
    const auto *source = above ? above->GetComponentInParent<BlockController>() : nullptr;
    // A refused drop raises no event, and PutBack() has already returned the view to where it was.
    if (!target || !source || source == target.Get() ||
        !collectionContainerMechanic->IfContainerHasSpace(target->Block()))
        return;
    collectionContainerMechanic->TransferContentBlockTo(
        source->Block(), target->Block(), dropped.Block(),
        {int32_t(RoundHalfEven(localHitPoint.x)), int32_t(RoundHalfEven(localHitPoint.y)), 0});
    onValidDropForController.Invoke(Ref<BlockController>(target.Get()), &dropped);
}

}
