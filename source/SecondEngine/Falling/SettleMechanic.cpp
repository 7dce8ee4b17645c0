/*
 * Moves blocks along the cell links, one cell per step. A woken block waits in a queue until Tick
 * starts a tween for it; when the tween ends, the arrival is only noted, and the next Tick either
 * resumes the same tween towards a further cell or lands the block. Tick handles arrivals first,
 * then the queue, and last looks for blocks to wake, so that search sees the board as the first
 * two steps left it. Tweens come from a pool and return to it through GiveBack.
 */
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
    wokenBlocks.Clear();
    above.clear();
    // Forces a full scan in the first tick, whatever the change counters say.
    lastSeen.reset();
    lastWoken.clear();
    arrivals.Clear();
    processed.Clear();
    // The list is emptied first, so that each tween of the pool is in it exactly once after the
    // loop.
    freeTweens.clear();
    for (Tween &tween : tweens)
        GiveBack(tween);
}

void SettleMechanic::FinalSetup() {
    linkedCells.PopulateDefaultLinks();
    // HasPathToSpawner and the walks in PassThroughMechanic follow primary links until they end,
    // so a circle of links could keep them going forever.
    linkedCells.CutCircles();
}

void SettleMechanic::AddDefaultLinks(const Vector3Int &cell) {
    linkedCells.SetDefaultLinks(cell);
    linkedCells.SetDefaultsLinkingHere(cell);
}

void SettleMechanic::ClearAllLinks(const Vector3Int &cell) { linkedCells.ClearAllLinks(cell); }

// --- The tick ---

void SettleMechanic::Tick(const PuzzleGame::Tick &) {
    // The order of the list doesn't matter, since ProcessTween first deals with an arrival on the
    // cell ahead.
    for (const int32_t number : arrivals)
        ProcessTweenAt(number);
    processed.Clear();
    arrivals.Clear();

    while (!blocksToSettle.IsEmpty()) {
        const Block block = blocksToSettle.Pop();
        // Taken off the list before the attempt, so that the block can be woken again from here
        // on.
        wokenBlocks.Remove(NumberOf(block));
        TryStartBlock(block);
    }

    WakeForAllCells();
}

void SettleMechanic::WakeForAllCells() {
    const BoardSpace &space = Simulator().BoardSpace();
    const Seen seen{space.Changes(), linkedCells.Changes(), TraitSet::Changes(),
                    spawnMechanic && spawnMechanic->IsActiveAndEnabled()};
    // Nothing has changed, so the blocks of the last scan are queued again without a search. Tick
    // has just emptied the queue, and a block that couldn't start gets another try this way.
    if (lastSeen == seen) {
        for (const Block &block : lastWoken)
            TrySettle(block);
        return;
    }
    lastSeen = seen;
    // A new scan number makes all entries of `above` out of date at once, without clearing them.
    ++lastScan;
    above.resize(size_t(space.NumberLimit()));
    for (const int32_t cell : space.UnreservedNumbers())
        WakeFor(cell);
    lastWoken.clear();
    for (size_t i = 0; i < blocksToSettle.Count(); ++i)
        lastWoken.push_back(blocksToSettle[i]);
}

void SettleMechanic::OnTweenEnded(Tween &tween) {
    const int32_t number = Simulator().BoardSpace().RequireNumber(tween.Block().Cell());
    // A tween cancelled on the way to another cell is no arrival. One cancelled when its block
    // already belongs to the destination still counts. If an arrival is already noted for the
    // cell, the second tween just goes back to the pool.
    if ((tween.IsCancelled() && tween.Destination() != tween.Block().Cell()) || !arrivals.Add(number))
        return GiveBack(tween);
    if (size_t(number) >= completedTweens.size())
        completedTweens.resize(size_t(number) + 1);
    completedTweens[size_t(number)] = &tween;
}

void SettleMechanic::ProcessTweenAt(int32_t cell) {
    // An entry of completedTweens may be left over from an earlier tick, and only `arrivals` tells
    // that it is current. `processed` lets each arrival through once per tick, which also ends the
    // recursion if links form a circle.
    if (arrivals.Contains(cell) && processed.Add(cell))
        ProcessTween(*completedTweens[size_t(cell)]);
}

void SettleMechanic::ProcessTween(Tween &tween) {
    const BoardSimulator &simulator = Simulator();
    const BoardSpace &space = simulator.BoardSpace();
    const Block block = tween.Block();
    // The block may have been put elsewhere since it arrived.
    const int32_t cell = space.NumberOf(block.Cell());
    if (space.OccupantAt(cell) != block)
        return GiveBack(tween);
    if (simulator.IsLocked(block))
        return Land(tween);

    if (const int32_t destination = linkedCells.PrimaryDestination(cell); destination >= 0) {
        // The block ahead must decide first. If blocks have arrived on cell 12 and on cell 7 below
        // it, the one on 7 gets the chance to move on before 12 asks whether 7 is free.
        ProcessTweenAt(destination);
        const bool isAvailable = space.IsFree(destination);
        // A blocked block lands here without trying the cells beside it. It can still slide later,
        // when a scan wakes it and TryStartBlock finds a way aside. If the occupied cell ahead is
        // pass-through and the column has room, the checks below go on instead.
        if ((!isAvailable && !AnyPassThrough(destination)) || !HasFreeSpaceFrom(cell))
            return Land(tween);
        if (isAvailable)
            return ResumeTween(tween, destination);
    }
    // A block on a spawner's origin enters the board at the spawner's cell, even if no link leads
    // there.
    if (Vector3Int spawner; spawnMechanic && spawnMechanic->IsSpawnerOrigin(block.Cell(), spawner))
        return ResumeTween(tween, space.NumberOf(spawner));
    for (const int32_t alternate : linkedCells.AlternateDestinations(cell)) {
        ProcessTweenAt(alternate);
        if (space.IsFree(alternate) && !HasPathToSpawner(alternate))
            return ResumeTween(tween, alternate);
    }
    Land(tween);
}

void SettleMechanic::ResumeTween(Tween &tween, int32_t destination) {
    BoardSimulator &simulator = Simulator();
    const Block &ahead = simulator.BoardSpace().OccupantAt(destination);
    const Tween *aheadTween = ahead ? simulator.TryGetTween(ahead) : nullptr;
    tween.Resume(BoardSimulator::GetCellCenter(simulator.BoardSpace().CellAt(destination)), aheadTween);
    simulator.StartTween(tween);
}

void SettleMechanic::Land(Tween &tween) {
    // Copied first, because GiveBack releases the tween that holds the block.
    const Block block = tween.Block();
    GiveBack(tween);
    block.RaiseParameter(landed);
}

void SettleMechanic::TryStartBlock(const Block &block) {
    BoardSimulator &simulator = Simulator();
    // The block was woken earlier, so it may have been removed, locked or set in motion since
    // then.
    if (!block.GetTraitBool(movable) || !simulator.Contains(block) || simulator.IsLocked(block) ||
        simulator.IsMoving(block))
        return;
    const BoardSpace &space = simulator.BoardSpace();
    const int32_t cell = space.NumberOf(block.Cell());
    int32_t destination;
    const Way way = TryGetDestination(cell, destination);
    // Only a spawner's cell can come back from TryGetDestination without being free, and it is
    // accepted only if blocks fall through it. The test for room is for straight falls; an
    // alternate cell has already been found free.
    if (way == Way::None || (!space.IsFree(destination) && !AnyPassThrough(destination)) ||
        (way == Way::Straight && !HasFreeSpaceFrom(cell)))
        return;
    const Block &ahead = space.OccupantAt(destination);
    const Tween *aheadTween = ahead ? simulator.TryGetTween(ahead) : nullptr;
    Tween &tween = TakeTween();
    tween.Initialize(block, BoardSimulator::GetCellCenter(space.CellAt(destination)),
                     {this, &SettleMechanic::OnTweenEnded}, aheadTween);
    simulator.StartTween(tween);
}

// --- Waking resting blocks ---

void SettleMechanic::TrySettle(const Block &block) {
    if (wokenBlocks.Add(NumberOf(block)))
        blocksToSettle.Push(block);
}

void SettleMechanic::TrySettleTo(const Vector3Int &cell) {
    // The board may have changed since the last scan, so no entry kept from it may be used.
    ++lastScan;
    above.resize(size_t(Simulator().BoardSpace().NumberLimit()));
    WakeFor(Simulator().BoardSpace().NumberOf(cell));
}

void SettleMechanic::WakeFor(int32_t cell) {
    const BoardSpace &space = Simulator().BoardSpace();
    if (!space.IsFree(cell))
        return;
    const Above &found = LookAbove(cell);
    // A block straight above wins. If a spawner fills the cell, nobody is woken, and only without
    // both does a block slide in from the side.
    const int32_t place = found.straight >= 0 ? found.straight : found.isFilledBySpawner ? -1 : found.aside;
    if (place >= 0)
        TrySettle(space.OccupantAt(place));
}

const SettleMechanic::Above &SettleMechanic::LookAbove(int32_t cell) {
    Above &found = above[size_t(cell)];
    if (found.scan == lastScan)
        return found;
    // Marks the cell as scanned before looking further, so that links in a circle end here.
    found = {.scan = lastScan};
    const BoardSpace &space = Simulator().BoardSpace();
    if (const int32_t origin = linkedCells.PrimaryOrigin(cell); origin >= 0) {
        const Block &block = space.OccupantAt(origin);
        if (!block || space.IsLocked(origin) || space.IsLocked(block)) {
            // The answer for the cell above holds for this one too. With a movable block on cell
            // 20 and cells 15, 10 and 5 empty below it, the call for 5 climbs to 15, finds 20
            // there, and stores 20 for all three. Later calls for 10 and 15 in the same scan
            // return at once.
            found = LookAbove(origin);
            found.isFilledBySpawner |= !block && HasSpawner(origin);
        } else if (block.GetTraitBool(movable)) {
            found.straight = origin;
        }
    }
    // If a block or a spawner fills the cell from above, no block slides into it from the side.
    if (found.straight >= 0 || found.isFilledBySpawner || found.aside >= 0)
        return found;
    // Reached when nothing comes from above, for example below an immovable block.
    for (const int32_t alternate : linkedCells.AlternateOrigins(cell)) {
        if (IsReadyToFall(alternate)) {
            found.aside = alternate;
            break;
        }
    }
    return found;
}

bool SettleMechanic::IsReadyToFall(int32_t cell) const {
    const BoardSpace &space = Simulator().BoardSpace();
    const Block &block = space.OccupantAt(cell);
    return block && !space.IsLocked(cell) && !space.IsLocked(block) && block.GetTraitBool(movable);
}

SettleMechanic::Way SettleMechanic::TryGetDestination(int32_t cell, int32_t &destination) const {
    const BoardSpace &space = Simulator().BoardSpace();
    destination = linkedCells.PrimaryDestination(cell);
    if (space.IsFree(destination))
        return Way::Straight;
    // This cell isn't tested for being free, so the caller has to do it.
    if (Vector3Int spawner; spawnMechanic && spawnMechanic->IsSpawnerOrigin(space.CellAt(cell), spawner)) {
        destination = space.NumberOf(spawner);
        return Way::Straight;
    }
    for (const int32_t alternate : linkedCells.AlternateDestinations(cell)) {
        if (space.IsFree(alternate) && !HasPathToSpawner(alternate)) {
            destination = alternate;
            return Way::Aside;
        }
    }
    return Way::None;
}

bool SettleMechanic::HasSpawner(int32_t cell) const {
    return spawnMechanic && spawnMechanic->HasSpawner(Simulator().BoardSpace().CellAt(cell));
}

bool SettleMechanic::HasPathToSpawner(const Vector3Int &cell) const {
    return HasPathToSpawner(Simulator().BoardSpace().NumberOf(cell));
}

bool SettleMechanic::HasPathToSpawner(int32_t cell) const {
    const BoardSpace &space = Simulator().BoardSpace();
    while ((cell = linkedCells.PrimaryOrigin(cell)) >= 0) {
        // An immovable block cuts the column off, even when it sits on the spawner's own cell,
        // since this test comes before the one for the spawner. Movable blocks and locks don't
        // matter.
        if (const Block &block = space.OccupantAt(cell); block && !block.GetTraitBool(movable))
            return false;
        if (HasSpawner(cell))
            return true;
    }
    return false;
}

bool SettleMechanic::IsAvailable(const Vector3Int &cell) const { return Simulator().BoardSpace().IsFree(cell); }

bool SettleMechanic::AnyPassThrough(int32_t cell) const {
    // A cell without a primary destination gives -1, which must not reach CellAt.
    return passThroughMechanic && cell >= 0 &&
           passThroughMechanic->AnyPassThrough(Simulator().BoardSpace().CellAt(cell), true);
}

bool SettleMechanic::HasFreeSpaceFrom(int32_t cell) const {
    // Without the pass-through rule, the column always counts as having room.
    return !passThroughMechanic || passThroughMechanic->HasFreeSpaceFrom(cell);
}

// --- Tweens ---

BlockMover::Tween &SettleMechanic::TakeTween() {
    // A deque keeps its elements in place when it grows at the end, so the pointers in freeTweens
    // and completedTweens stay valid.
    if (freeTweens.empty())
        freeTweens.push_back(&tweens.emplace_back());
    Tween &tween = *freeTweens.back();
    freeTweens.pop_back();
    tween.startVelocity = falling.startVelocity;
    tween.maxVelocity = falling.maxVelocity;
    tween.acceleration = falling.acceleration;
    return tween;
}

// Call this once for each tween taken. A second call would list the tween twice, and two blocks
// would then share it.
void SettleMechanic::GiveBack(Tween &tween) {
    tween.Release();
    freeTweens.push_back(&tween);
}

}
