/*
 * Lets the player draw a line through blocks of one colour, and breaks them when the drag has
 * ended. OnDrag extends or shortens lineBlocks and match.cells, which must change together. The
 * end of the drag only sets a flag; the next Tick checks the line again, raises lineMatched, asks
 * for each block to be broken, and clears the line whether it matched or not.
 */
#include "SecondEngine/Games/LineMatch.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Events/Handlers.h"

#include <algorithm>

namespace PuzzleGame {

void LineMatch::Describe(TypeDescription<LineMatch> type) {
    type.Base<Mechanic>()
        .Fields<&LineMatch::minMatch, &LineMatch::color, &LineMatch::matchFilter, &LineMatch::lineSegmentAdded,
                &LineMatch::lineSegmentRemoved, &LineMatch::lineMatched, &LineMatch::tryBreakAt,
                &LineMatch::deselected>()
        .Mark(Handlers<&LineMatch::OnDrag, &LineMatch::OnDragEnded, &LineMatch::OnBreakBlock>());
}
DESCRIBED_TYPE(LineMatch, "PuzzleGame.LineMatch")

Block LineMatch::FreeBlockAt(const Vector3Int &cell) const {
    const BoardSimulator &simulator = Simulator();
    const Block block = simulator.GetBlock(cell);
    const bool isFree = block && !simulator.IsLocked(cell) && !simulator.IsLocked(block) &&
                        !simulator.IsMoving(block) && matchFilter.DidPass(block);
    return isFree ? block : Block();
}

bool LineMatch::IsOnLine(const Vector3Int &cell) const { return std::ranges::count(match.cells, cell) > 0; }

void LineMatch::Add(const Block &block) {
    lineBlocks.push_back(block);
    match.cells.push_back(block.Cell());
}

void LineMatch::Clear() {
    lineBlocks.clear();
    match.cells.clear();
    currentColor = noColor;
    dragEnded = false;
}

void LineMatch::OnDrag(const DualVector3Int &drag) {
    DualVector3Int step = drag;
    // The first step also chooses the colour of the line. If its first cell has no free block with
    // a colour, no line begins and a later step may start it.
    if (currentColor == noColor) {
        const Block first = FreeBlockAt(step.vector0);
        if (!first || first.TraitEquals(color, noColor))
            return;
        currentColor = first.GetTraitValue(color);
        Add(first);
    }
    if (IsOnLine(step.vector0) && IsOnLine(step.vector1)) {
        const size_t count = match.cells.size();
        // Only a step from the last cell to the one before it goes back. On a line A, B, C, the
        // step from C to B removes C, while C to A does nothing. The first cell can't be removed,
        // so a started line is never empty.
        if (count < 2 || match.cells[count - 1] != step.vector0 || match.cells[count - 2] != step.vector1)
            return;
        lineBlocks.pop_back();
        match.cells.pop_back();
        lineSegmentRemoved.Invoke(step);
        return;
    }
    if (!IsOnLine(step.vector0)) {
        // If the finger has left the line, it may go on at a new cell beside the line's last one.
        const Vector3Int last = match.cells.back(), way = step.vector1 - last;
        if (IsOnLine(step.vector1) || std::abs(way.x) > 1 || std::abs(way.y) > 1)
            return;
        // Listeners then get a segment that joins the line's end, not the place where the finger
        // came from.
        step.vector0 = last;
    }
    if (const Block next = FreeBlockAt(step.vector1); next && next.TraitEquals(color, currentColor)) {
        Add(next);
        lineSegmentAdded.Invoke(step);
    }
}

bool LineMatch::IsValid() const {
    // Blocks may have moved, been locked or changed colour since they were added, so each is
    // tested again where it stands now.
    return std::ssize(match.cells) >= minMatch && std::ranges::all_of(lineBlocks, [this](const Block &block) {
               return IsOnLine(block.Cell()) && FreeBlockAt(block.Cell()) == block &&
                      block.TraitEquals(color, currentColor);
           });
}

void LineMatch::Tick(const PuzzleGame::Tick &) {
    if (!dragEnded)
        return;
    if (IsValid()) {
        // Breaking may call OnBreakBlock at once. The flag keeps it from reporting the matched
        // line as deselected.
        clearingLine = true;
        lineMatched.Invoke(match);
        for (const Block &block : lineBlocks)
            tryBreakAt.Invoke(block.Cell());
        clearingLine = false;
    }
    Clear();
}

void LineMatch::OnBreakBlock(const Block &block) {
    if (clearingLine || std::ranges::count(lineBlocks, block) == 0)
        return;
    // The line itself is kept here; Tick clears it after the drag has ended.
    for (const Vector3Int &cell : match.cells)
        deselected.Invoke(cell);
}

}
