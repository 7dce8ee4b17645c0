/*
 * Replaces placeholder colours on a new board with real ones, then adjusts the result to the
 * level's wishes for matches and moves. FinalSetup drives it: Classify sorts the cells into lists
 * while the placeholders can still be told apart, the placeholders are coloured, PreventMatches
 * recolours free cells, and EnsureMatch paints a shape that lacks a single swap if no move exists.
 * The steps hand data on through member lists such as locked, testRoot and randomColors, so their
 * order is fixed. Every draw comes from the simulator's Randomizer, so adding or removing one
 * changes the board that a seed gives.
 */
#include "SecondEngine/Matching/FinalizeMechanic.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Falling/SpawnMechanic.h"
#include "SecondEngine/Matching/MatchMechanic.h"

#include <algorithm>

namespace PuzzleGame {

void FinalizeMechanic::Describe(TypeDescription<FinalizeMechanic> type) {
    type.Base<Mechanic>()
        .Fields<&FinalizeMechanic::movableTrait, &FinalizeMechanic::matchableTrait, &FinalizeMechanic::colorTrait,
                &FinalizeMechanic::randomColorId, &FinalizeMechanic::depth, &FinalizeMechanic::anyColor,
                &FinalizeMechanic::randomColor, &FinalizeMechanic::checkMatchShapes,
                &FinalizeMechanic::allowMatchesOnStart, &FinalizeMechanic::ensureMatchPossible,
                &FinalizeMechanic::spawnMechanic, &FinalizeMechanic::matchMaker, &FinalizeMechanic::onFinalizedBlock>();
}
DESCRIBED_TYPE(FinalizeMechanic, "PuzzleGame.FinalizeMechanic")

void FinalizeMechanic::InitialSetup() {
    FindRule(spawnMechanic);
    FindRule(matchMaker.matchMechanic);
    // Makes Colors() ask the spawner again for this board.
    colors.clear();
}

// --- Colours ---

const std::vector<int32_t> &FinalizeMechanic::Colors() {
    // An empty result isn't kept as an answer: the next call asks the spawner again.
    if (colors.empty() && spawnMechanic) {
        colors = spawnMechanic->SpawnableColors();
        // The placeholders must go, or a placeholder could be replaced by another one.
        std::erase(colors, randomColor.value);
        std::erase(colors, anyColor.value);
    }
    return colors;
}

int32_t FinalizeMechanic::RandomColor() {
    // This call also fills the cache that the return below reads directly.
    if (Colors().empty())
        return anyColor.value;
    return colors[size_t(Simulator().Randomizer().CreateInt(0, int32_t(colors.size())))];
}

void FinalizeMechanic::ShuffleColors() {
    randomColors = Colors();
    Simulator().Randomizer().ShuffleList(randomColors);
}

// Draws from randomColors, which ShuffleColors must have filled before. The colour stays in the
// list, so several blocks can get the same one.
int32_t FinalizeMechanic::GetRandomColor() {
    if (randomColors.empty()) {
        Console::Error("No colors in randomColorList, using 'Any' as color");
        return anyColor.value;
    }
    return randomColors[size_t(Simulator().Randomizer().CreateInt(0, int32_t(randomColors.size())))];
}

// --- Setup ---

void FinalizeMechanic::FinalSetup() {
    if (!IsActiveAndEnabled())
        return;
    // The result isn't used, but shuffling draws random numbers. Without this call, the same seed would make another
    // board.
    ShuffleColors();
    // Clears randomColors as well, so the shuffle that counts has to come after it.
    CleanUp();
    Classify();
    ShuffleColors();
    for (const Block &block : randomBlocks) {
        if (randomColors.empty())
            break;
        // The number is an index into the shuffled colours. With {5, 2, 7}, number 1 gives colour
        // 2, while number 4 is out of range and gives the first colour, 5. A negative number
        // becomes huge as a size_t and ends up at the first colour too.
        const size_t id = size_t(block.GetTraitValue(randomColorId));
        ConvertBlock(block, randomColors[id < randomColors.size() ? id : 0]);
    }
    for (const Block &block : anyBlocks) {
        if (block.TraitEquals(colorTrait, anyColor.value))
            ConvertBlock(block, GetRandomColor());
    }
    randomColors.clear();
    // Recolouring can take away the last possible move, so EnsureMatch has to look at the board
    // afterwards.
    PreventMatches();
    EnsureMatch();
    CleanUp();
    for (const Block &block : Simulator().Blocks())
        onFinalizedBlock.Invoke(block);
}

void FinalizeMechanic::CleanUp() {
    for (SlotList *cells : {&group, &locked, &matchable, &movable})
        cells->Clear();
    randomBlocks.clear();
    anyBlocks.clear();
    canMakeMatch.clear();
    testRoot.clear();
    // EnsureMatch shuffles this list in place. Starting from the same order each time keeps the
    // outcome dependent on the seed alone.
    rootOffsets = {{0, 1, 0}, {0, -1, 0}, {-1, 0, 0}, {1, 0, 0}};
    randomizedShapes.clear();
    randomColors.clear();
    matchedCells.clear();
}

void FinalizeMechanic::Classify() {
    const BoardSpace &space = Simulator().BoardSpace();
    for (const Vector3Int &cell : space.Cells()) {
        const int32_t number = space.NumberOf(cell);
        const Block block = space.TryGetOccupant(cell);
        // The cell lists cover just the layer at Depth(), but placeholder blocks are collected
        // from all layers.
        if (cell.z == Depth()) {
            const bool isMatchable = block && block.GetTraitBool(matchableTrait);
            // Locked means that PreventMatches must keep the colour. Only matchable blocks drawn
            // as "any colour" stay free; numbered random colours are locked, because changing one
            // would break its tie to the others with that number.
            if (!isMatchable || !block.TraitEquals(colorTrait, anyColor.value))
                locked.Add(number);
            if (isMatchable)
                matchable.Add(number);
            if (isMatchable && block.GetTraitBool(movableTrait))
                movable.Add(number);
        }
        if (block && block.TraitEquals(colorTrait, randomColor.value))
            randomBlocks.push_back(block);
        else if (block && block.TraitEquals(colorTrait, anyColor.value))
            anyBlocks.push_back(block);
    }
}

bool FinalizeMechanic::Has(const SlotList &cells, const Vector3Int &cell) const {
    return cells.Contains(Simulator().BoardSpace().NumberOf(cell));
}

template <typename Visit>
void FinalizeMechanic::ForEachCell(const Visit &visit) const {
    // Both bounds are inclusive. Cells are visited column by column, and as colours are drawn
    // along the way, this order affects the board.
    const BoardSpace::Bounds &bounds = BoardBounds();
    for (int32_t x = bounds.min.x; x <= bounds.max.x; ++x) {
        for (int32_t y = bounds.min.y; y <= bounds.max.y; ++y)
            visit({x, y, Depth()});
    }
}

// --- Preventing initial matches ---

void FinalizeMechanic::PreventMatches() {
    if (!allowMatchesOnStart && checkMatchShapes)
        ForEachCell([&](const Vector3Int &cell) { PreventMatchAt(cell); });
}

// Tries one colour after the other, and keeps the last one even if it still matches.
void FinalizeMechanic::PreventMatchAt(const Vector3Int &cell) {
    const Block block = Simulator().GetBlock(cell);
    if (!block || Has(locked, cell))
        return;
    // The first round tests the present colour, later ones the colour just set. With colours {1,
    // 2, 3} and a block of colour 2, the candidates are 1 and 3: the first is set and tested, the
    // second is set and, as the list is then empty, kept untested.
    for (bool isFirst = true; isFirst || !randomColors.empty(); isFirst = false) {
        group.Clear();
        matchMaker.GetConnectedObjects(block, cell, group);
        if (group.Count() < checkMatchShapes->MinShapeSize() ||
            !matchMaker.MatchesAnyShape(*checkMatchShapes, group, matchedCells))
            return;
        if (isFirst) {
            randomColors = Colors();
            std::erase(randomColors, block.GetTraitValue(colorTrait));
            Simulator().Randomizer().ShuffleList(randomColors);
        }
        if (randomColors.empty())
            return;
        ConvertBlock(block, randomColors.back());
        randomColors.pop_back();
    }
}

// --- Ensuring a possible move ---

void FinalizeMechanic::EnsureMatch() {
    if (!ensureMatchPossible || !checkMatchShapes || matchMaker.HasValidMove())
        return;
    // PreventMatches may have used up randomColors, and GetRandomColor below needs them.
    ShuffleColors();
    ForEachCell([&](const Vector3Int &cell) {
        if (Has(matchable, cell) && std::ranges::any_of(checkMatchShapes->matchShapes, [&](const MatchShape &shape) {
                return CanMakeMatchWithShape(cell, shape.Shape());
            }))
            canMakeMatch.push_back(cell);
    });
    if (canMakeMatch.empty())
        return;
    Norvex::Randomizer &randomizer = Simulator().Randomizer();
    randomizer.ShuffleList(canMakeMatch);
    randomizer.ShuffleList(rootOffsets);
    checkMatchShapes->GetRandomizedList(randomizer, randomizedShapes);
    if (!FindSwap())
        return;
    const int32_t color = GetRandomColor();
    // FindSwap has left the shape's cells here, one of them moved aside. Locking them stops the
    // PreventMatches below from recolouring the prepared move.
    for (const Vector3Int &cell : testRoot) {
        ConvertBlock(Simulator().GetBlock(cell), color);
        locked.Add(Simulator().BoardSpace().NumberOf(cell));
    }
    PreventMatches();
}

// Whether the shape covers only blocks that can match. If so, testRoot lists its cells.
bool FinalizeMechanic::CanMakeMatchWithShape(const Vector3Int &root, const Shape &shape) {
    testRoot.clear();
    shapeEnumerator.Reset(root, shape, Simulator().BoardSpace());
    while (shapeEnumerator.MoveNext()) {
        if (!Has(matchable, shapeEnumerator.Current()))
            return false;
        testRoot.push_back(shapeEnumerator.Current());
    }
    // An enumeration that yields fewer cells than the shape has rays is no fit.
    return std::ssize(testRoot) >= shape.RayCount();
}

// Finds a shape that a single swap completes. Returns false if there is none.
bool FinalizeMechanic::FindSwap() {
    for (const Vector3Int &root : canMakeMatch) {
        for (const Shape *shape : randomizedShapes) {
            // A root is listed if at least one shape fits, so each shape is tested again. The test
            // also fills testRoot for PushAside.
            if (!CanMakeMatchWithShape(root, *shape))
                continue;
            Simulator().Randomizer().ShuffleList(testRoot);
            if (PushAside())
                return true;
        }
    }
    return false;
}

// Moves one cell of the shape a step aside. For a row (2,3), (3,3), (4,3), the last cell may
// become (4,4); swapping (4,4) with (4,3) then completes the row. Both cells must be movable, and
// the new one must lie outside the shape.
bool FinalizeMechanic::PushAside() {
    for (Vector3Int &cell : testRoot) {
        if (!Has(movable, cell))
            continue;
        for (const Vector3Int &offset : rootOffsets) {
            const Vector3Int aside = cell + offset;
            if (Has(movable, aside) && std::ranges::count(testRoot, aside) == 0) {
                cell = aside;
                return true;
            }
        }
    }
    return false;
}

}
