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
}

const LinkedCells *PassThroughMechanic::Links() const {
    const SettleMechanic *settle = settleMechanic.Get();
    return settle ? &settle->LinkedCells() : nullptr;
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
    const Block &above = Simulator().BoardSpace().TryGetOccupant({cell.x, cell.y, PassThroughDepth()});
    return above && IsPassThroughBlock(above, checkHp);
}

bool PassThroughMechanic::IsAvailable(const Vector3Int &cell) const { return Simulator().BoardSpace().IsFree(cell); }

Vector3Int PassThroughMechanic::Origin(const Vector3Int &cell) const {
    const LinkedCells *links = Links();
    Vector3Int origin = cell;
    while (links && links->TryGetPrimaryOrigin(origin, origin)) {
        if (Simulator().IsCellTraitBool(origin, spawnerCell))
            return origin;
    }
    return {};
}

bool PassThroughMechanic::AvailableBeyondPassThrough(const Vector3Int &cell) const {
    const LinkedCells *links = Links();
    Vector3Int current = cell;
    while (AnyPassThrough(current, true)) {
        if (Simulator().BoardSpace().TryGetOccupant(current) || !links)
            return false;
        links->TryGetPrimaryDestination(current, current);
        if (!IsAvailable(current))
            return false;
    }
    return IsAvailable(current);
}

bool PassThroughMechanic::HasFreeSpaceFrom(const Vector3Int &cell) const {
    const LinkedCells *links = Links();
    const BoardSpace &space = Simulator().BoardSpace();
    const SpawnMechanic *spawner = spawnMechanic.Get();
    Vector3Int current = cell;
    int32_t room = 0;
    bool isFirst = true;
    while (links && links->TryGetPrimaryDestination(current, current) && space.Contains(current) &&
           !space.IsLocked(current)) {
        if (std::exchange(isFirst, false) && AvailableBeyondPassThrough(current))
            return true;
        if (const Block &block = space.TryGetOccupant(current)) {
            if (space.IsLocked(block) || !block.GetTraitBool(movable))
                break;
            --room;
        }
        ++room;
        room -= spawner && spawner->IsDeferred(current);
        room -= AnyPassThrough(current, true);
    }
    return room > 0;
}

bool PassThroughMechanic::InterceptDefault(const Vector3Int &cell, Vector3Int &passThroughCell) const {
    passThroughCell = {cell.x, cell.y, PassThroughDepth()};
    return cell.z == DefaultDepth() && AnyPassThrough(cell, false);
}

bool PassThroughMechanic::InterceptPassThrough(const Vector3Int &passThroughCell, Vector3Int &cell) const {
    cell = {passThroughCell.x, passThroughCell.y, DefaultDepth()};
    return passThroughCell.z == PassThroughDepth() && AnyPassThrough(cell, false);
}

void PassThroughMechanic::OnCellBecameAvailable(const Vector3Int &cell) {
    if (Vector3Int below; InterceptPassThrough(cell, below) && Simulator().CanReserve(below))
        cellVacated.Invoke(below);
}

}
