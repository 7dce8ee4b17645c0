/*
 * Decides whether a move is accepted, and breaks what matches. TrySwap and TryMoveToEmpty judge a
 * move before the blocks change places, keep the expected matches in pendingMatches and lock their
 * other cells. Once the blocks have arrived, OnSwapped and OnMovedToEmpty lock and queue them.
 * Tick then releases the locks, searches again on the real board, adds the matches around blocks
 * reported to Inspect, and raises onBreakAt for the collected cells. lockedCells records the locks
 * taken through Lock, so each lock must be released through UnLock while its block is still on the
 * cell.
 */
#include "SecondEngine/Matching/MatchMechanic.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Falling/PassThroughMechanic.h"

#include <algorithm>

namespace PuzzleGame {

void MatchMechanic::Describe(TypeDescription<MatchMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&MatchMechanic::passThroughMechanic, &MatchMechanic::matchShapes, &MatchMechanic::movableTrait,
                &MatchMechanic::suppressBreaker, &MatchMechanic::suppressBreak, &MatchMechanic::breakableSwap,
                &MatchMechanic::spawnerCellTrait, &MatchMechanic::additionalMatchTraitSet, &MatchMechanic::matchMaker,
                &MatchMechanic::comboSet, &MatchMechanic::onBreakAt, &MatchMechanic::onSwapMatched,
                &MatchMechanic::onSwapFailed, &MatchMechanic::onMoveToEmptyMatched, &MatchMechanic::onMoveToEmptyFailed,
                &MatchMechanic::comboMatched, &MatchMechanic::onMatched>()
        .Mark(Handlers<&MatchMechanic::TrySwap, &MatchMechanic::TryMoveToEmpty, &MatchMechanic::OnSwapped,
                       &MatchMechanic::OnMovedToEmpty, &MatchMechanic::Inspect>());
}
DESCRIBED_TYPE(MatchMechanic, "PuzzleGame.MatchMechanic")

void MatchMechanic::InitialSetup() {
    FindRule(passThroughMechanic);
    // The match maker reaches the simulator through this pointer, so it must be set before the
    // first search.
    matchMaker.matchMechanic = this;
    comboSet.InitialSetup();
    matches.Clear();
    pendingMatches.Clear();
    movedBlocks.Clear();
    movedLockedBlocks.Clear();
    reeval.Clear();
    combos.Clear();
    cellsToCheckMatches.Clear();
    cellsToBreak.Clear();
    lockedCells.Clear();
    matchGroup.Clear();
}

Match &MatchMechanic::MatchList::Add() {
    // Slots past `count` are reused along with their memory, so a returned Match can hold old
    // values and the caller must set every field. The reference is good only until the next Add,
    // which may move the vector.
    if (size_t(count) == matches.size())
        matches.emplace_back();
    return matches[size_t(count++)];
}

void MatchMechanic::MatchList::Remove(int32_t index) {
    // Rotates the removed slot behind the live ones and keeps the order of the rest: with A B C D
    // and index 1, the result is A C D B with a count of 3. The slot's cell memory stays for
    // reuse, but its block is let go.
    std::rotate(matches.begin() + index, matches.begin() + index + 1, matches.begin() + count);
    matches[size_t(--count)].instigator = nullptr;
}

void MatchMechanic::MatchList::Clear() {
    while (count > 0)
        matches[size_t(--count)].instigator = nullptr;
}

// --- Cells ---

bool MatchMechanic::ValidCell(const Vector3Int &cell, Block &block) const {
    const BoardSimulator &simulator = Simulator();
    // The block is handed out even if the result is false. LogInvalid relies on this to tell an
    // empty cell from a locked or moving block.
    block = simulator.GetBlock(cell);
    return block && !simulator.IsLocked(cell) && !simulator.IsLocked(block) && !simulator.IsMoving(block);
}

bool MatchMechanic::IsValid(const Vector3Int &cell) const {
    Block block;
    return ValidCell(cell, block);
}

void MatchMechanic::LogInvalid(const Vector3Int &cell) const {
    Block block;
    if (ValidCell(cell, block))
        return;
    const BoardSimulator &simulator = Simulator();
    if (block)
        Console::Error(Format("BreakMatches invalid cell: {0}, block: {1} moving: {2} cell lock: {3} block lock: {4}",
                              ToText(cell), ToText(block), simulator.IsMoving(block), simulator.IsLocked(cell),
                              simulator.IsLocked(block)));
    else
        Console::Error(Format("BreakMatches invalid cell: {0}, block: null cell lock: {1}", ToText(cell),
                              simulator.IsLocked(cell)));
}

bool MatchMechanic::IsPassThrough(const Vector3Int &cell) const {
    return passThroughMechanic && passThroughMechanic->AnyPassThrough(cell, false);
}

bool MatchMechanic::IsEmptyAndOpen(const Vector3Int &cell) const {
    return Simulator().TileExists(cell) && !IsPassThrough(cell) && !Simulator().IsCellTraitBool(cell, spawnerCellTrait);
}

void MatchMechanic::Lock(const Vector3Int &cell) {
    BoardSimulator &simulator = Simulator();
    const Block block = simulator.GetBlock(cell);
    if (!block)
        throw InvalidOperationError("cant lock null block at " + ToText(cell));
    if (!simulator.TryLock(block, this))
        throw InvalidOperationError("already locked: " + ToText(block));
    if (!simulator.TryLock(cell, this)) {
        // Takes back the first lock, so that a failure doesn't leave the block locked without its
        // cell. The cell is recorded only after both locks have succeeded.
        simulator.Unlock(block, this);
        throw InvalidOperationError("already locked: " + ToText(cell));
    }
    lockedCells.Add(simulator.BoardSpace().NumberOf(cell));
}

void MatchMechanic::UnLock(const Vector3Int &cell) {
    BoardSimulator &simulator = Simulator();
    // The block is looked up by its cell. If it had left, its lock couldn't be found from here.
    const Block block = simulator.GetBlock(cell);
    if (!block)
        throw InvalidOperationError("cant unlock null block at " + ToText(cell));
    lockedCells.Remove(simulator.BoardSpace().NumberOf(cell));
    simulator.Unlock(block, this);
    simulator.Unlock(cell, this);
}

void MatchMechanic::LockMatchCells(const Match &match, const DualVector3Int &skip) {
    // The cells in `skip` are those of the moving blocks. OnSwapped or OnMovedToEmpty locks them
    // later, and Lock throws if a cell is already locked.
    for (const Vector3Int &cell : match.cells) {
        // Locks only the cells that no other pending match has locked.
        if (cell != skip.vector0 && cell != skip.vector1 &&
            !lockedCells.Contains(Simulator().BoardSpace().NumberOf(cell)))
            Lock(cell);
    }
}

// --- Matches ---

// Finds the group that the block would belong to on this cell. Returns false if the group is too small for any shape.
bool MatchMechanic::FindGroup(const Block &block, const Vector3Int &cell) {
    matchGroup.Clear();
    // A null block is allowed and simply has no group.
    if (!block || !matchShapes || matchShapes->matchShapes.empty())
        return false;
    // Treats the block as traded with whatever is on the target cell. If it is already there, both
    // cells are the same and nothing is traded.
    matchMaker.GetConnectedObjects(block, cell, matchGroup, {block.Cell(), cell});
    return matchGroup.Count() >= matchShapes->MinShapeSize();
}

bool MatchMechanic::CheckMatchAt(const Block &block, const Vector3Int &cell) {
    if (!FindGroup(block, cell))
        return false;
    Vector3Int anchor;
    for (const MatchShape &shape : matchShapes->matchShapes) {
        // Shapes are sorted by size, so none of the later ones can fit either. With a group of 4
        // and shapes of 3, 4 and 5 cells, the loop ends at the third.
        if (matchGroup.Count() < shape.Shape().RayCount())
            return false;
        if (matchMaker.MatchesShape(shape.Shape(), matchGroup, tempMatchedCells, anchor, cell))
            return true;
    }
    return false;
}

bool MatchMechanic::CheckMatch(const Block &block) { return CheckMatchAt(block, block.Cell()); }

static void AddMissing(std::vector<Vector3Int> &cells, const std::vector<Vector3Int> &others) {
    for (const Vector3Int &cell : others) {
        if (std::ranges::count(cells, cell) == 0)
            cells.push_back(cell);
    }
}

// Adds to the list the best match that the block would form on this cell. Returns null if there is none, or if a match
// in the list that is at least as good takes over its cells.
Match *MatchMechanic::CreateMatch(const Block &block, const Vector3Int &cell, MatchList &list) {
    if (!FindGroup(block, cell))
        return nullptr;
    int32_t best = -1;
    Vector3Int bestAnchor;
    matchedCells.clear();
    for (int32_t i = 0; i < int32_t(matchShapes->matchShapes.size()); ++i) {
        const Shape &shape = matchShapes->matchShapes[size_t(i)].Shape();
        if (matchGroup.Count() < shape.RayCount())
            break;
        Vector3Int anchor;
        // A shape is passed over if an existing match of at least its quality shares cells with
        // it; that match has then taken over the cells. Worse matches stay in the list for now,
        // because a better shape may still follow.
        if (!matchMaker.MatchesShape(shape, matchGroup, tempMatchedCells, anchor, cell) ||
            !PreventOverlappingMatches(tempMatchedCells, list, i, false))
            continue;
        best = i;
        bestAnchor = anchor;
        // The cells of all accepted shapes add up, though only the last one names the match. If a
        // column of three and a row of four cross in this cell, the match has 3 + 4 - 1 = 6 cells
        // and the quality of the later shape.
        AddMissing(matchedCells, tempMatchedCells);
    }
    // The final quality is known now, so the worse matches that share cells can be absorbed and
    // removed.
    if (best < 0 || !PreventOverlappingMatches(matchedCells, list, best, true))
        return nullptr;
    Match &match = list.Add();
    match.instigator = block;
    match.origin = bestAnchor;
    match.cells = matchedCells;
    match.shape = matchShapes->matchShapes[size_t(best)].definition;
    match.spawnBlockDefinition = matchShapes->matchShapes[size_t(best)].spawnBlock;
    match.matchQuality = best;
    return &match;
}

// If matches share cells, only the best one stays, or the first of equally good ones. It also gets the cells of the
// others. Returns false if the new match doesn't stay.
bool MatchMechanic::PreventOverlappingMatches(std::vector<Vector3Int> &cells, MatchList &list, int32_t quality,
                                              bool removeSmaller) {
    // Goes backwards, so that Remove doesn't shift entries that are still to be visited.
    for (int32_t i = list.Count() - 1; i >= 0; --i) {
        Match &other = list[i];
        if (std::ranges::find_first_of(other.cells, cells) == other.cells.end())
            continue;
        if (other.matchQuality >= quality) {
            AddMissing(other.cells, cells);
            return false;
        }
        // `cells` grows during the loop. A match earlier in the list that touches only the
        // absorbed one is therefore found as well.
        AddMissing(cells, other.cells);
        if (removeSmaller)
            list.Remove(i);
    }
    return true;
}

// --- Moves ---

void MatchMechanic::TrySwap(const DualVector3Int &pair) {
    const DualVector3Int cells = pair;
    Block::Pair blocks;
    // Without two free blocks, neither event is raised. Blocks that are free but not movable do
    // raise onSwapFailed.
    if (!ValidCell(cells.vector0, blocks.block0) || !ValidCell(cells.vector1, blocks.block1))
        return;
    if (!IsMovable(blocks.block0) || !IsMovable(blocks.block1)) {
        onSwapFailed.Invoke(blocks);
        return;
    }
    // These swaps are accepted without a match, but both searches below still run, so that any
    // matches they form are recorded and locked.
    bool isAccepted = blocks.block0.GetTraitBool(breakableSwap) || blocks.block1.GetTraitBool(breakableSwap) ||
                      IsCombo(blocks.block0, blocks.block1);
    // Each block may form a match of its own, so both are searched. The pointer is used at once,
    // because the second search may change the list.
    if (const Match *match = CreateMatch(blocks.block0, cells.vector1, pendingMatches)) {
        LockMatchCells(*match, cells);
        isAccepted = true;
    }
    if (const Match *match = CreateMatch(blocks.block1, cells.vector0, pendingMatches)) {
        LockMatchCells(*match, cells);
        isAccepted = true;
    }
    (isAccepted ? onSwapMatched : onSwapFailed).Invoke(blocks);
}

void MatchMechanic::TryMoveToEmpty(const DualVector3Int &pair) {
    const Vector3Int source = pair.vector0, target = pair.vector1;
    Block block;
    // An occupied target or an unusable source raises no event at all; a target that is merely
    // closed or reserved raises onMoveToEmptyFailed.
    if (!ValidCell(source, block) || Simulator().GetBlock(target))
        return;
    bool isAccepted = false;
    if (IsEmptyAndOpen(target) && Simulator().CanReserve(target) && IsMovable(block)) {
        isAccepted = block.GetTraitBool(breakableSwap);
        if (const Match *match = CreateMatch(block, target, pendingMatches)) {
            // The target is still empty, and Lock would throw on it. With no second cell to skip,
            // it is given twice.
            LockMatchCells(*match, {target, target});
            isAccepted = true;
        }
    }
    (isAccepted ? onMoveToEmptyMatched : onMoveToEmptyFailed).Invoke(block, target);
}

bool MatchMechanic::CellsHasFutureMatches(const Vector3Int &cell0, const Vector3Int &cell1) {
    const BoardSpace &space = Simulator().BoardSpace();
    const Block &block0 = space.TryGetOccupant(cell0), &block1 = space.TryGetOccupant(cell1);
    // One of the cells may be empty, which makes this a move instead of a swap, but not both.
    if (!block0 && !block1)
        return false;
    if ((block0 && !IsMovable(block0)) || (block1 && !IsMovable(block1)) || (!block0 && !IsEmptyAndOpen(cell0)) ||
        (!block1 && !IsEmptyAndOpen(cell1)))
        return false;
    // The quick trait and combo tests come before the searches. Unlike TrySwap, this records no
    // match and locks nothing, so it can be asked about any number of moves.
    return (block0 && block0.GetTraitBool(breakableSwap)) || (block1 && block1.GetTraitBool(breakableSwap)) ||
           (block0 && block1 && IsCombo(block0, block1)) || (block0 && CheckMatchAt(block0, cell1)) ||
           (block1 && CheckMatchAt(block1, cell0));
}

void MatchMechanic::OnSwapped(const Block::Pair &pair) {
    // Keeps both blocks in place until the next tick handles the pair.
    Lock(pair.block0.Cell());
    Lock(pair.block1.Cell());
    reeval.Push(pair);
}

void MatchMechanic::OnMovedToEmpty(const Block &block, const Vector3Int &) {
    Lock(block.Cell());
    movedLockedBlocks.Push(block);
}

void MatchMechanic::Inspect(const Block &block) {
    // A block that is reported several times before a tick is queued once.
    if (!movedBlocks.Contains(block))
        movedBlocks.Push(block);
}

// --- The tick ---

void MatchMechanic::Tick(const PuzzleGame::Tick &) {
    // The count is read beforehand, so a swap that is queued during the loop waits for the next
    // tick.
    for (size_t count = reeval.Count(); count > 0; --count)
        HandleSwapped(reeval.Pop());
    // Swapped blocks have been released by now, but those in movedLockedBlocks are still locked,
    // so they join no group in this search.
    InspectBlocks();
    for (size_t count = movedLockedBlocks.Count(); count > 0; --count) {
        const Block block = movedLockedBlocks.Pop();
        // Has to come first: BreakSwappable rejects a locked cell, and the search leaves locked
        // cells out.
        UnLock(block.Cell());
        BreakSwappable(block);
        ReevaluateMatches(block);
    }
    // Both calls only collect cells. Nothing breaks until all matches have been checked, so a
    // handler of onBreakAt can't disturb a match that is still waiting, and a cell in several
    // matches breaks once.
    BreakCombos();
    BreakMatches();
    for (const int32_t number : cellsToBreak) {
        const Vector3Int cell = Simulator().BoardSpace().CellAt(number);
        // The traits are set before the event, so its handlers already see them. The event is
        // raised even if the cell holds no block.
        if (const Block block = Simulator().GetBlock(cell))
            block.SetTraits(additionalMatchTraitSet);
        onBreakAt.Invoke(cell);
    }
    cellsToBreak.Clear();
}

void MatchMechanic::HandleSwapped(const Block::Pair &pair) {
    const auto &[a, b] = pair;
    UnLock(a.Cell());
    UnLock(b.Cell());
    bool isHandled = true;
    if (Ref<MatchCombo> combo; comboSet.TryGetCombo(a, b, combo)) {
        combos.Push({a, b, combo});
    } else {
        const bool isBroken = BreakSwappable(a);
        // b is asked first and a's result is kept in a variable, so that || can't skip either
        // call: both blocks may have to break.
        isHandled = BreakSwappable(b) || isBroken;
    }
    // Looks for a's match while b is locked, then for b's while a is locked. If the first search unlocks b, both blocks
    // were in the same pending match, and the second isn't needed.
    Lock(b.Cell());
    // A pending match of a that contains b's cell releases b on the way, which is what the check
    // below looks for.
    isHandled |= ReevaluateMatches(a);
    if (Simulator().IsLocked(b)) {
        UnLock(b.Cell());
        Lock(a.Cell());
        isHandled |= ReevaluateMatches(b);
        UnLock(a.Cell());
    }
    if (!isHandled)
        Console::Error(Format("failed to create a match from swap {0}, {1}, and {2}, {3}", ToText(a.Cell()), ToText(a),
                              ToText(b.Cell()), ToText(b)));
}

void MatchMechanic::InspectBlocks() {
    const BoardSimulator &simulator = Simulator();
    const BoardSpace &space = simulator.BoardSpace();
    for (size_t count = movedBlocks.Count(); count > 0; --count) {
        Block block = movedBlocks.Pop();
        // Blocks that aren't ready go back into the queue for a later tick. As the count was taken
        // before, the loop still ends.
        if (simulator.IsLocked(block) || simulator.IsLocked(block.Cell()) || simulator.IsMoving(block)) {
            movedBlocks.Push(std::move(block));
            continue;
        }
        // An earlier block's group already covers this cell, so another search would find nothing
        // new.
        if (cellsToCheckMatches.Contains(space.NumberOf(block.Cell())))
            continue;
        matchGroup.Clear();
        matchMaker.GetConnectedObjects(block, block.Cell(), matchGroup);
        // The whole group is checked, because a shape may fit in a part of it that doesn't include
        // the moved block.
        for (const int32_t number : matchGroup)
            cellsToCheckMatches.Add(number);
    }
    for (const int32_t number : cellsToCheckMatches) {
        const Vector3Int cell = space.CellAt(number);
        // Overlaps are settled in CreateMatch. A plain row of three is searched three times: the
        // first search adds a match, and the other two find one of equal quality on the same cells
        // and add nothing.
        CreateMatch(simulator.GetBlock(cell), cell, matches);
    }
    cellsToCheckMatches.Clear();
}

void MatchMechanic::AddToBreak(const Vector3Int &cell) { cellsToBreak.Add(Simulator().BoardSpace().NumberOf(cell)); }

bool MatchMechanic::BreakSwappable(const Block &block) {
    if (!block.GetTraitBool(breakableSwap))
        return false;
    // Only a released block on a released cell may break, so callers must unlock it first.
    if (!IsValid(block.Cell())) {
        LogInvalid(block.Cell());
        return false;
    }
    AddToBreak(block.Cell());
    return true;
}

// Checks the pending matches of a block that has moved by now. Returns true as soon as one of them is a real match.
bool MatchMechanic::ReevaluateMatches(const Block &block) {
    // Goes backwards because the loop removes entries.
    for (int32_t i = pendingMatches.Count() - 1; i >= 0; --i) {
        if (pendingMatches[i].instigator != block)
            continue;
        for (const Vector3Int &cell : pendingMatches[i].cells) {
            // The caller has already released the block's own cell. Other cells can be unlocked
            // too, as LockMatchCells skips some, and unlocking those again must be avoided.
            if (cell != block.Cell() && lockedCells.Contains(Simulator().BoardSpace().NumberOf(cell)))
                UnLock(cell);
        }
        // The pending match is removed in any case, or it would stand in the way of later ones.
        pendingMatches.Remove(i);
        // The board may have changed since the move was accepted, so the match is searched anew on
        // the block's actual cell. If nothing is found, older pending matches of the block are
        // tried.
        if (CreateMatch(block, block.Cell(), matches))
            return true;
    }
    return false;
}

void MatchMechanic::BreakCombos() {
    for (size_t count = combos.Count(); count > 0; --count) {
        const Block::Combo combo = combos.Pop();
        const Vector3Int cell0 = combo.block0.Cell(), cell1 = combo.block1.Cell();
        // A combo with an unusable block is logged and dropped, not queued again.
        if (!IsValid(cell0) || !IsValid(cell1)) {
            LogInvalid(IsValid(cell0) ? cell1 : cell0);
            continue;
        }
        for (const Block &block : {combo.block0, combo.block1}) {
            // Set before comboMatched, so that its handlers and the later break find both traits
            // in place.
            block.SetTrait(suppressBreaker, 1);
            block.SetTrait(suppressBreak, 1);
        }
        comboMatched.Invoke(combo);
        AddToBreak(cell0);
        AddToBreak(cell1);
    }
}

void MatchMechanic::BreakMatches() {
    for (int32_t i = 0; i < matches.Count(); ++i) {
        // Checked right before the event, because handlers of earlier matches may have changed the
        // board. One unusable cell drops the whole match.
        const auto invalid =
            std::ranges::find_if(matches[i].cells, [&](const Vector3Int &cell) { return !IsValid(cell); });
        if (invalid != matches[i].cells.end()) {
            LogInvalid(*invalid);
            continue;
        }
        onMatched.Invoke(matches[i]);
        for (const Vector3Int &cell : matches[i].cells)
            AddToBreak(cell);
    }
    // Dropped matches go as well, so they aren't tried again in the next tick.
    matches.Clear();
}

}
