/*
 * Rearranges the blocks of one layer when the board comes to rest without a valid move.
 * ForceShuffle() lifts the shuffleable blocks and deals them out in random order until each lies
 * without a match and a move exists. After half of the attempts it first fixes a few blocks of one
 * colour one swap away from a match. While all is lifted, shuffleableBlocks and shuffleableCells
 * must be equal in number, and a failed deal has to be lifted again before the next one.
 */
#include "SecondEngine/Matching/Shuffle.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Falling/SpawnMechanic.h"
#include "SecondEngine/Matching/MatchMechanic.h"

#include <algorithm>

namespace PuzzleGame {

void Shuffle::Describe(TypeDescription<Shuffle> type) {
    type.Base<Mechanic>()
        .Fields<&Shuffle::match, &Shuffle::shuffleableTrait, &Shuffle::colorTrait, &Shuffle::checkMatchShapes,
                &Shuffle::depth, &Shuffle::durationMS, &Shuffle::matchMaker, &Shuffle::shuffle>()
        .Mark(Handlers<&Shuffle::ForceShuffle>());
}
DESCRIBED_TYPE(Shuffle, "PuzzleGame.Shuffle")

void Shuffle::InitialSetup() {
    FindRule(match);
    matchMaker.matchMechanic = match;
    wasBusy = false;
}

void Shuffle::Tick(const PuzzleGame::Tick &) {
    const bool isBusy = Simulator().IsBusy();
    // The search for a move runs only on the change from busy to rest, not on every idle tick.
    if (wasBusy && !isBusy && !matchMaker.HasValidMove())
        ForceShuffle();
    // Asked again, because a shuffle may have changed the answer since the start of the tick.
    wasBusy = Simulator().IsBusy();
}

void Shuffle::ForceShuffle() {
    shuffle.Invoke(durationMS);
    // Keeps spawners from filling cells that are only empty for the moment.
    const struct Rest {
        explicit Rest(SpawnMechanic *spawner)
            : spawner(spawner), wasEnabled(spawner && std::exchange(spawner->SpawnersEnabled, false)) {}
        // Runs on every way out of ForceShuffle(), and restores the former setting, so spawners
        // that were already off stay off.
        ~Rest() {
            if (spawner)
                spawner->SpawnersEnabled = wasEnabled;
        }
        SpawnMechanic *spawner;
        bool wasEnabled;
    } rest(Simulator().TryGetSimulatedComponent<SpawnMechanic>());

    if (!LiftBlocks()) {
        Console::Error("Not enough of any color to make a match!");
        PutBack();
        return;
    }
    for (int32_t attempt = 1; attempt <= 2 * maxAttempts; ++attempt) {
        // With maxAttempts at 10, attempts 1 to 10 are purely random; attempt 11 fixes the near
        // match, and 11 to 20 deal out only the remaining blocks around it.
        if (attempt == maxAttempts + 1) {
            Console::Warning(Format(
                "Tried to Shuffle {0} times in a frame before attempting to create a match manually", maxAttempts));
            if (!CreatePotentialMatch())
                break;
        }
        Simulator().Randomizer().ShuffleList(shuffleableBlocks);
        if (PlaceBlocks() && matchMaker.HasValidMove())
            return;
        LiftBlocksAgain();
    }
    Console::Error(Format("Tried to Shuffle {0} times but failed!", maxAttempts));
    // Both ways out of the loop leave the blocks lifted. They return in their last shuffled order,
    // not to their old cells.
    PutBack();
}

// --- Lifting and placing ---

int32_t Shuffle::CountOfColor(int32_t color) const {
    // Counts lifted blocks only; those on the board are not in the list.
    return int32_t(std::ranges::count_if(shuffleableBlocks,
                                         [&](const Block &block) { return block.GetTraitValue(colorTrait) == color; }));
}

// Takes the blocks off the board. Returns false if no colour has enough blocks for a match.
bool Shuffle::LiftBlocks() {
    shuffleableBlocks.clear();
    shuffleableCells.clear();
    const int32_t layer = depth ? depth->DefaultValue() : 0;
    for (const Vector3Int &cell : Simulator().Cells()) {
        const Block block = Simulator().GetBlock(cell);
        if (cell.z != layer || !block || !block.GetTraitBool(shuffleableTrait))
            continue;
        Simulator().RemoveBlock(block);
        shuffleableBlocks.push_back(block);
        shuffleableCells.push_back(cell);
    }
    // The blocks are off the board even when this is false, so the caller must put them back.
    // Without checkMatchShapes it is false too, which lets CreatePotentialMatch() use the shapes
    // unchecked.
    return checkMatchShapes && std::ranges::any_of(shuffleableBlocks, [&](const Block &block) {
               return CountOfColor(block.GetTraitValue(colorTrait)) >= checkMatchShapes->MinShapeSize();
           });
}

// Blocks that PlaceBlocks() could not place are still in the list, so adding those found on the
// cells makes it complete again.
void Shuffle::LiftBlocksAgain() {
    for (const Vector3Int &cell : shuffleableCells) {
        if (const Block block = Simulator().GetBlock(cell)) {
            Simulator().RemoveBlock(block);
            shuffleableBlocks.push_back(block);
        }
    }
}

void Shuffle::PlaceBlock(size_t index, const Vector3Int &cell) {
    const Block &block = shuffleableBlocks[index];
    // AddBlock() is given no cell, so the position has to be set before.
    block.SetPosition(BoardSimulator::GetCellCenter(cell));
    Simulator().AddBlock(block);
}

// Puts the blocks back on the cells without making a match. Returns false if no block suits a cell.
bool Shuffle::PlaceBlocks() {
    size_t index = 0;
    for (const Vector3Int &cell : shuffleableCells) {
        if (shuffleableBlocks.empty())
            break;
        // Erasing the last block leaves index one past the end, hence the wrap. The check for an
        // empty list above keeps this from dividing by zero.
        const size_t start = index %= shuffleableBlocks.size();
        // CheckMatch() judges a block where it stands, so each candidate is placed first and
        // removed if it matches. With three blocks and start 2, the order is 2, 0, 1; back at 2,
        // none fits.
        for (PlaceBlock(index, cell); match->CheckMatch(shuffleableBlocks[index]); PlaceBlock(index, cell)) {
            Simulator().RemoveBlock(shuffleableBlocks[index]);
            index = (index + 1) % shuffleableBlocks.size();
            if (index == start)
                return false;
        }
        shuffleableBlocks.erase(shuffleableBlocks.begin() + ptrdiff_t(index));
    }
    return true;
}

void Shuffle::PutBack() {
    // Needs at least as many cells as blocks, and does not look for matches.
    for (size_t i = 0; i < shuffleableBlocks.size(); ++i)
        PlaceBlock(i, shuffleableCells[i]);
    shuffleableBlocks.clear();
}

// --- A match that lacks one swap ---

bool Shuffle::IsShuffled(const Vector3Int &cell) const { return std::ranges::count(shuffleableCells, cell) > 0; }

bool Shuffle::CreatePotentialMatch() {
    Norvex::Randomizer &randomizer = Simulator().Randomizer();
    const std::vector<MatchShape> &shapes = checkMatchShapes->matchShapes;
    const size_t start = size_t(randomizer.CreateInt(0, int32_t(shapes.size())));
    randomizer.ShuffleList(shuffleableCells);
    for (size_t i = 0; i < shapes.size(); ++i) {
        const Shape &shape = shapes[(start + i) % shapes.size()].Shape();
        for (const Vector3Int &cell : shuffleableCells) {
            if (!FindPotentialMatchCells(cell, shape))
                continue;
            // Success erases from the list that this loop walks, so the loop must be left at once.
            // On failure nothing has been placed or erased.
            if (AddPotentialMatch())
                return true;
            // No colour has enough blocks for this shape.
            break;
        }
    }
    return false;
}

// Finds cells for blocks of one colour, so that a single swap will bring them into the shape.
bool Shuffle::FindPotentialMatchCells(const Vector3Int &cell, const Shape &shape) {
    potentialMatchCells.clear();
    shapeEnumerator.Reset(cell, shape, Simulator().BoardSpace());
    while (shapeEnumerator.MoveNext()) {
        if (!IsShuffled(shapeEnumerator.Current()))
            return false;
        potentialMatchCells.push_back(shapeEnumerator.Current());
    }
    // The walk skips cells that are not on the board. Three single-cell rays with one off the
    // board give 2 cells, and 2 < 3 rejects the anchor.
    if (std::ssize(potentialMatchCells) < shape.RayCount())
        return false;
    static constexpr Vector3Int steps[]{{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}};
    // Moves one cell of the shape to a free neighbour. For a row at x = 0, 1, 2, the first cell
    // may go to x = -1; swapping -1 and 0 then completes the row.
    for (Vector3Int &place : potentialMatchCells) {
        for (const Vector3Int &step : steps) {
            if (const Vector3Int aside = place + step;
                IsShuffled(aside) && std::ranges::count(potentialMatchCells, aside) == 0) {
                place = aside;
                return true;
            }
        }
    }
    return false;
}

// Puts blocks of one colour on potentialMatchCells, so that there is a move. They stay there in all further attempts to
// place the other blocks.
bool Shuffle::AddPotentialMatch() {
    int32_t color = Simulator().Randomizer().CreateInt(0, maxColors);
    // Starts at a random colour and goes round, so all have been tried when tries reaches
    // maxColors.
    for (int32_t tries = 0; CountOfColor(color) < std::ssize(potentialMatchCells); ++tries) {
        if (tries == maxColors)
            return false;
        color = (color + 1) % maxColors;
    }
    size_t index = 0;
    for (const Vector3Int &cell : potentialMatchCells) {
        // Needs no bounds check, as the count above ensures enough blocks of the colour. After an
        // erase, index already points at the next block, and those before it have other colours.
        while (shuffleableBlocks[index].GetTraitValue(colorTrait) != color)
            ++index;
        PlaceBlock(index, cell);
        shuffleableBlocks.erase(shuffleableBlocks.begin() + ptrdiff_t(index));
        // Without its cell in the list, the block is neither lifted again nor covered by another.
        std::erase(shuffleableCells, cell);
    }
    return true;
}

}
