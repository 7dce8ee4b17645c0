/*
 * Works out whether a column can take another block when some of its cells let blocks fall
 * through, and translates cells between the default layer and the pass-through layer. The answers
 * are computed from the board on each call; the only thing kept is a pointer to the links that
 * SettleMechanic owns. InitialSetup must run before any walk along a column, because that pointer
 * is null until then.
 */
#include "SecondEngine/Falling/PassThroughMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Falling/SettleMechanic.h"
#include "SecondEngine/Falling/SpawnMechanic.h"

namespace PuzzleGame {

void PassThroughMechanic::Describe(TypeDescription<PassThroughMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&PassThroughMechanic::defaultDepth, &PassThroughMechanic::passThroughDepth,
                &PassThroughMechanic::passThrough, &PassThroughMechanic::hitPoints, &PassThroughMechanic::spawnerCell,
                &PassThroughMechanic::movable, &PassThroughMechanic::settleMechanic,
                &PassThroughMechanic::spawnMechanic, &PassThroughMechanic::cellVacated>()
        .Mark(Handlers<&PassThroughMechanic::OnCellBecameAvailable>());
}
DESCRIBED_TYPE(PassThroughMechanic, "PuzzleGame.PassThroughMechanic")

void PassThroughMechanic::InitialSetup() {
    FindRule(settleMechanic);
    FindRule(spawnMechanic);
    // Without a settle rule, `links` points to a LinkedCells that was never filled, so the column
    // walks need no null test.
    static const LinkedCells noLinks;
    links = settleMechanic ? &settleMechanic->LinkedCells() : &noLinks;
}

bool PassThroughMechanic::IsPassThroughCell(const Vector3Int &cell) const {
    return Simulator().IsCellTraitBool(cell, passThrough);
}

bool PassThroughMechanic::IsPassThroughBlock(const Block &block, bool checkHp) const {
    return block.GetTraitBool(passThrough) && (!checkHp || block.GetTraitValue(hitPoints) > 0);
}

bool PassThroughMechanic::AnyPassThrough(const Vector3Int &cell, bool checkHp) const {
    if (IsPassThroughCell(cell))
        return true;
    // The piece is looked up at the same x and y on the pass-through layer, so the z of `cell`
    // plays no part in this half of the test.
    const Block &above = Simulator().BoardSpace().TryGetOccupant({cell.x, cell.y, PassThroughDepth()});
    return above && IsPassThroughBlock(above, checkHp);
}

bool PassThroughMechanic::IsAvailable(const Vector3Int &cell) const { return Simulator().BoardSpace().IsFree(cell); }

Vector3Int PassThroughMechanic::Origin(const Vector3Int &cell) const {
    const BoardSpace &space = Simulator().BoardSpace();
    // The walk moves up one link before its first test, so `cell` itself is never returned.
    for (int32_t origin = space.NumberOf(cell); (origin = links->PrimaryOrigin(origin)) >= 0;) {
        if (Simulator().IsCellTraitBool(origin, spawnerCell))
            return space.CellAt(origin);
    }
    return {};
}

bool PassThroughMechanic::AvailableBeyondPassThrough(const Vector3Int &cell) const {
    return AvailableBeyondPassThrough(Simulator().BoardSpace().NumberOf(cell));
}

bool PassThroughMechanic::AvailableBeyondPassThrough(int32_t number) const {
    const BoardSpace &space = Simulator().BoardSpace();
    // Goes down through empty pass-through cells to the first ordinary cell, which decides the
    // result. A block inside the pass-through stretch, or a cell that isn't free, ends the walk
    // early.
    while (number >= 0 && AnyPassThrough(space.CellAt(number), true)) {
        if (space.OccupantAt(number))
            return false;
        number = links->PrimaryDestination(number);
        if (!space.IsFree(number))
            return false;
    }
    return space.IsFree(number);
}

bool PassThroughMechanic::HasFreeSpaceFrom(const Vector3Int &cell) const {
    return HasFreeSpaceFrom(Simulator().BoardSpace().NumberOf(cell));
}

bool PassThroughMechanic::HasFreeSpaceFrom(int32_t number) const {
    const BoardSpace &space = Simulator().BoardSpace();
    const SpawnMechanic *spawner = spawnMechanic.Get();
    number = links->PrimaryDestination(number);
    if (space.Contains(number) && !space.IsLocked(number) && AvailableBeyondPassThrough(number))
        return true;
    // Counts the cells where a block could come to rest. An empty ordinary cell adds 1, a movable
    // block adds 0, and a pass-through cell or a waiting deferred block takes 1 off. A movable
    // block over an empty cell gives 0 + 1 = 1, so there is room. If the block's own cell is
    // pass-through, the sum is -1 + 1 = 0, and there is none.
    int32_t room = 0;
    for (; space.Contains(number) && !space.IsLocked(number); number = links->PrimaryDestination(number)) {
        const Vector3Int &cell = space.CellAt(number);
        if (const Block &block = space.OccupantAt(number)) {
            // Nothing gets past such a block, so empty cells below it don't count.
            if (space.IsLocked(block) || !block.GetTraitBool(movable))
                break;
            --room;
        }
        ++room;
        room -= spawner && spawner->IsDeferred(cell);
        room -= AnyPassThrough(cell, true);
    }
    return room > 0;
}

bool PassThroughMechanic::InterceptDefault(const Vector3Int &cell, Vector3Int &passThroughCell) const {
    // The result is written before `cell.z` is read, so the two arguments must be different
    // variables. It is written even when the answer is false.
    passThroughCell = {cell.x, cell.y, PassThroughDepth()};
    return cell.z == DefaultDepth() && AnyPassThrough(cell, false);
}

bool PassThroughMechanic::InterceptPassThrough(const Vector3Int &passThroughCell, Vector3Int &cell) const {
    cell = {passThroughCell.x, passThroughCell.y, DefaultDepth()};
    return passThroughCell.z == PassThroughDepth() && AnyPassThrough(cell, false);
}

void PassThroughMechanic::OnCellBecameAvailable(const Vector3Int &cell) {
    // InterceptPassThrough fills in `below`, so it has to come before CanReserve.
    if (Vector3Int below; InterceptPassThrough(cell, below) && Simulator().CanReserve(below))
        cellVacated.Invoke(below);
}

}
