#include "SecondEngine/Falling/SettleMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Falling/PassThroughMechanic.h"
#include "SecondEngine/Falling/SpawnMechanic.h"

namespace PuzzleGame {

void SettleMechanic::Describe(TypeDescription<SettleMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&SettleMechanic::passThroughMechanic, &SettleMechanic::spawnMechanic, &SettleMechanic::landed,
                &SettleMechanic::movable, &SettleMechanic::linkedCells, &SettleMechanic::falling>()
        .Mark(Handlers<&SettleMechanic::TrySettle, &SettleMechanic::TrySettleTo, &SettleMechanic::AddDefaultLinks,
                       &SettleMechanic::ClearAllLinks>());
}
DESCRIBED_TYPE(SettleMechanic, "PuzzleGame.SettleMechanic")

// --- Setup ---

void SettleMechanic::InitialSetup() {
    FindRule(passThroughMechanic);
    FindRule(spawnMechanic);
    linkedCells.Initialize(Simulator().BoardSpace());
    blocksToSettle.Clear();
    arrivals.Clear();
    processed.Clear();
    freeTweens.clear();
    for (Tween &tween : tweens)
        GiveBack(tween);
}

void SettleMechanic::FinalSetup() { linkedCells.PopulateDefaultLinks(); }

void SettleMechanic::AddDefaultLinks(const Vector3Int &cell) {
    linkedCells.SetDefaultLinks(cell);
    linkedCells.SetDefaultsLinkingHere(cell);
}

void SettleMechanic::ClearAllLinks(const Vector3Int &cell) { linkedCells.ClearAllLinks(cell); }

// --- The tick ---

void SettleMechanic::Tick(const PuzzleGame::Tick &) {
    for (const int32_t number : arrivals) {
        if (!processed.Contains(number))
            ProcessTween(*completedTweens[size_t(number)]);
    }
    processed.Clear();
    arrivals.Clear();

    while (!blocksToSettle.IsEmpty())
        TryStartBlock(blocksToSettle.Pop());

    for (const Vector3Int &cell : Simulator().UnreservedCells())
        TrySettleTo(cell);
}

void SettleMechanic::OnTweenEnded(Tween &tween) {
    const int32_t number = Simulator().BoardSpace().RequireNumber(tween.Block().Cell());
    if ((tween.IsCancelled() && tween.Destination() != tween.Block().Cell()) || !arrivals.Add(number))
        return GiveBack(tween);
    if (size_t(number) >= completedTweens.size())
        completedTweens.resize(size_t(number) + 1);
    completedTweens[size_t(number)] = &tween;
}

void SettleMechanic::ProcessTweenAt(const Vector3Int &cell) {
    const int32_t number = Simulator().BoardSpace().NumberOf(cell);
    if (arrivals.Contains(number) && !processed.Contains(number))
        ProcessTween(*completedTweens[size_t(number)]);
}

void SettleMechanic::ProcessTween(Tween &tween) {
    BoardSimulator &simulator = Simulator();
    const Block block = tween.Block();
    const Vector3Int cell = block.Cell();
    processed.Add(simulator.BoardSpace().RequireNumber(cell));
    if (!simulator.Contains(block))
        return GiveBack(tween);
    if (simulator.IsLocked(block))
        return Land(tween);

    if (Vector3Int destination; linkedCells.TryGetPrimaryDestination(cell, destination)) {
        ProcessTweenAt(destination);
        const bool isAvailable = IsAvailable(destination);
        if ((!isAvailable && !AnyPassThrough(destination)) || !HasFreeSpaceFrom(cell))
            return Land(tween);
        if (isAvailable)
            return ResumeTween(tween, destination);
    }
    if (Vector3Int spawner; spawnMechanic && spawnMechanic->IsSpawnerOrigin(cell, spawner))
        return ResumeTween(tween, spawner);
    if (const std::vector<Vector3Int> *alternates = linkedCells.GetAlternateDestinations(cell)) {
        for (const Vector3Int &alternate : *alternates) {
            ProcessTweenAt(alternate);
            if (IsAvailable(alternate) && !HasPathToSpawner(alternate))
                return ResumeTween(tween, alternate);
        }
    }
    Land(tween);
}

void SettleMechanic::ResumeTween(Tween &tween, const Vector3Int &destination) {
    BoardSimulator &simulator = Simulator();
    const Block ahead = simulator.GetBlock(destination);
    tween.Resume(BoardSimulator::GetCellCenter(destination), ahead ? simulator.TryGetTween(ahead) : nullptr);
    simulator.StartTween(tween);
}

void SettleMechanic::Land(Tween &tween) {
    const Block block = tween.Block();
    GiveBack(tween);
    block.RaiseParameter(landed);
}

void SettleMechanic::TryStartBlock(const Block &block) {
    BoardSimulator &simulator = Simulator();
    if (!block.GetTraitBool(movable) || !simulator.Contains(block) || simulator.IsLocked(block) ||
        simulator.IsMoving(block))
        return;
    Vector3Int destination;
    const Way way = TryGetDestination(block, destination);
    if (way == Way::None || (!AnyPassThrough(destination) && !IsAvailable(destination)) ||
        (way == Way::Straight && !HasFreeSpaceFrom(block.Cell())))
        return;
    const Block ahead = simulator.GetBlock(destination);
    Tween &tween = TakeTween();
    tween.Initialize(block, BoardSimulator::GetCellCenter(destination), {this, &SettleMechanic::OnTweenEnded},
                     ahead ? simulator.TryGetTween(ahead) : nullptr);
    simulator.StartTween(tween);
}

// --- Waking ---

void SettleMechanic::TrySettle(const Block &block) {
    if (!blocksToSettle.Contains(block))
        blocksToSettle.Push(block);
}

void SettleMechanic::TrySettleTo(const Vector3Int &cell) {
    if (!IsAvailable(cell))
        return;
    if (const Block block = FindBlockFor(cell))
        TrySettle(block);
}

Block SettleMechanic::FindBlockFor(const Vector3Int &cell) const {
    const BoardSpace &space = Simulator().BoardSpace();
    Vector3Int top = cell;
    bool isFilledBySpawner = false;
    for (Vector3Int origin; linkedCells.TryGetPrimaryOrigin(top, origin); top = origin) {
        const Block &block = space.TryGetOccupant(origin);
        if (!block) {
            isFilledBySpawner |= spawnMechanic && spawnMechanic->HasSpawner(origin);
        } else if (!space.IsLocked(origin) && !space.IsLocked(block)) {
            if (block.GetTraitBool(movable))
                return block;
            break;
        }
    }
    if (isFilledBySpawner)
        return {};

    for (Vector3Int place = top;;) {
        if (const std::vector<Vector3Int> *alternates = linkedCells.GetAlternateOrigins(place)) {
            for (const Vector3Int &alternate : *alternates) {
                if (IsReadyToFall(alternate))
                    return space.TryGetOccupant(alternate);
            }
        }
        if (place == cell || !linkedCells.TryGetPrimaryDestination(place, place))
            return {};
    }
}

bool SettleMechanic::IsReadyToFall(const Vector3Int &cell) const {
    const BoardSpace &space = Simulator().BoardSpace();
    const Block &block = space.TryGetOccupant(cell);
    return block && !space.IsLocked(cell) && !space.IsLocked(block) && block.GetTraitBool(movable);
}

SettleMechanic::Way SettleMechanic::TryGetDestination(const Block &block, Vector3Int &destination) const {
    const Vector3Int cell = block.Cell();
    if (linkedCells.TryGetPrimaryDestination(cell, destination) && IsAvailable(destination))
        return Way::Straight;
    if (spawnMechanic && spawnMechanic->IsSpawnerOrigin(cell, destination))
        return Way::Straight;
    if (const std::vector<Vector3Int> *alternates = linkedCells.GetAlternateDestinations(cell)) {
        for (const Vector3Int &alternate : *alternates) {
            if (IsAvailable(alternate) && !HasPathToSpawner(alternate)) {
                destination = alternate;
                return Way::Aside;
            }
        }
    }
    return Way::None;
}

bool SettleMechanic::HasPathToSpawner(const Vector3Int &cell) const {
    const BoardSpace &space = Simulator().BoardSpace();
    for (Vector3Int origin = cell; linkedCells.TryGetPrimaryOrigin(origin, origin);) {
        if (const Block &block = space.TryGetOccupant(origin); block && !block.GetTraitBool(movable))
            return false;
        if (spawnMechanic && spawnMechanic->HasSpawner(origin))
            return true;
    }
    return false;
}

bool SettleMechanic::IsAvailable(const Vector3Int &cell) const { return Simulator().BoardSpace().IsFree(cell); }

bool SettleMechanic::AnyPassThrough(const Vector3Int &cell) const {
    return passThroughMechanic && passThroughMechanic->AnyPassThrough(cell, true);
}

bool SettleMechanic::HasFreeSpaceFrom(const Vector3Int &cell) const {
    return !passThroughMechanic || passThroughMechanic->HasFreeSpaceFrom(cell);
}

// --- Tweens ---

BlockMover::Tween &SettleMechanic::TakeTween() {
    if (freeTweens.empty())
        freeTweens.push_back(&tweens.emplace_back());
    Tween &tween = *freeTweens.back();
    freeTweens.pop_back();
    tween.startVelocity = falling.startVelocity;
    tween.maxVelocity = falling.maxVelocity;
    tween.acceleration = falling.acceleration;
    return tween;
}

void SettleMechanic::GiveBack(Tween &tween) {
    tween.Release();
    freeTweens.push_back(&tween);
}

}
