/*
 * Turns a level's open colours into fixed ones and then corrects the result. Finalize first lets
 * Settle record in cells what may be recoloured, matched and moved, and collect the blocks to
 * paint. After painting, PreventMatches breaks up matches, and EnsureMove prepares a move if there
 * is none. The steps depend on this order, and they draw from the board's random numbers, so
 * changing the order or number of draws changes the boards that a seed gives.
 */
#include "MatchGame/Mechanics/Turn/FinalizeBoard.h"

#include "MatchGame/Mechanics/Difficulty/Recoloring.h"

#include "Foundation/Describe.h"

namespace MatchGame {

using Key = Properties::Key;

void FinalizeBoard::Finalize(Queue &queue) {
    // The list isn't needed, but making it takes random numbers. Without that, the same seeds would give other colours.
    std::vector<int32_t> unused;
    Board().GetRandomColorIndexList(unused, false, true);
    const MatchShapesDefinition &shapes = settings.SelectShapes(Board());

    cells = Grid<Cell>(Board().GridSize());
    randomBlocks.clear();
    anyBlocks.clear();
    // Goes through all depths, not just this mechanic's own, because blocks on other layers can
    // have open colours, too.
    for (const Vector3Int &cubeKey : CubeCells(Board().Size()))
        Settle(cubeKey);
    PaintRandomBlocks();
    PaintAnyBlocks();
    PreventMatches(shapes);
    EnsureMove(shapes);
}

// Only the block at the mechanic's own depth decides the cell's flags. Blocks at other depths are
// finalized and listed for painting, but don't affect matching.
void FinalizeBoard::Settle(const Vector3Int &cubeKey) {
    Cell &cell = cells[cubeKey.XY()];
    const bool isOwnDepth = cubeKey.z == Depth();
    BlockModel *block = Board().GetBlockModel(cubeKey, true);
    if (!block) {
        // An empty cell has no colour to change. It also stays unmatchable and immovable, which
        // are the defaults.
        cell.isLocked |= isOwnDepth;
        return;
    }
    block->ResetCachedProperties();
    for (Variant &variant : block->variants)
        variant.Finalize(Board().random);

    if (isOwnDepth) {
        for (const Variant &variant : block->variants) {
            // A single variant that isn't open is enough to lock the whole block. With one open
            // and one fixed variant, the open one is still painted by PaintAnyBlocks, but
            // PreventMatches leaves the block alone.
            if (!Board().GetProperties().GetBoolFromVariantName(variant.name, Key::VariantAny))
                block->wasPainted = cell.isLocked = true;
        }
        cell.isMatchable = Board().GetBool(*block, Key::Matchable);
        cell.isMovable = cell.isMatchable && Board().GetBool(*block, Key::Movable);
        // Adds to the lock set above instead of overwriting it: a matchable block with a fixed
        // colour must stay locked.
        cell.isLocked |= !cell.isMatchable;
    }
    if (Board().GetBool(*block, Key::VariantRandom))
        randomBlocks.push_back(block);
    if (Board().GetBool(*block, Key::VariantAny))
        anyBlocks.push_back(block);
}

// Blocks with the same random number get the same colour.
void FinalizeBoard::PaintRandomBlocks() {
    const std::vector<int32_t> &colors = Board().SharedRandomIndexList();
    if (colors.empty())
        return;
    for (BlockModel *block : randomBlocks) {
        for (Variant &variant : block->variants) {
            if (!Board().GetProperties().GetBoolFromVariantName(variant.name, Key::VariantRandom))
                continue;
            const int32_t number = GetDataField(variant.dataFields, BlockDataField::Key::RandomId);
            // A number outside the list takes the first colour. With the colours 4, 1, 3, number 1
            // gives colour 1, while number 7 gives colour 4.
            SetColor(Board(), *block, variant, colors[IsInside(number, static_cast<int>(colors.size())) ? number : 0]);
        }
    }
}

void FinalizeBoard::PaintAnyBlocks() {
    std::vector<int32_t> colors;
    for (BlockModel *block : anyBlocks) {
        const bool ignoreLowWeights = !Board().GetProperties().GetBoolFromBlockName(block->name, Key::Matchable);
        const bool hasUniqueVariants = Board().GetBool(*block, Key::UniqueVariants);
        colors.clear();
        // Draws a list of colours and takes out those that the block's variants have already, so
        // that the open variants differ. If the list is 2, 0, 3, 1 and the block has only index 3
        // so far, the open variants get 2, 0 and 1 in turn.
        if (hasUniqueVariants) {
            Board().GetRandomColorIndexList(colors, ignoreLowWeights, true);
            for (const Variant &variant : block->variants)
                std::erase(colors, variant.index);
        }
        for (Variant &variant : block->variants) {
            if (!Board().GetProperties().GetBoolFromVariantName(variant.name, Key::VariantAny))
                continue;
            // The list is empty for blocks without unique variants, and for the others once it is
            // used up. From then on colours may repeat.
            if (colors.empty()) {
                SetColor(Board(), *block, variant, Board().GetRandomColorIndex(ignoreLowWeights));
            } else {
                SetColor(Board(), *block, variant, colors.front());
                colors.erase(colors.begin());
            }
        }
    }
}

void FinalizeBoard::PreventMatches(const MatchShapesDefinition &shapes) {
    if (settings.allowMatchesOnStart)
        return;
    for (const Vector2Int &cell : GridCells(Board().GridSize())) {
        // Locked cells keep their colours, and so do blocks with several variants. A match made
        // only of such blocks therefore remains.
        BlockModel *block = cells[cell].isLocked ? nullptr : Board().GetBlockModel(cell, Depth());
        if (block && block->variants.size() == 1)
            PreventMatch(Board(), matchMaker, shapes, *block);
    }
}

// Looks only at whether the shape's cells are on the board and matchable. Colours play no part,
// since EnsureMove paints the cells afterwards.
bool FinalizeBoard::Fits(const Shape &shape, const Vector2Int &anchor) const {
    return shape.shapeModel.Fits(anchor,
                                 [&](const Vector2Int &cell) { return cells.HasKey(cell) && cells[cell].isMatchable; });
}

void FinalizeBoard::EnsureMove(const MatchShapesDefinition &shapes) {
    // The painted board is left untouched if it already offers a move.
    if (matchMaker.HasValidMove(Board(), shapes, combos, true))
        return;
    std::vector<Vector2Int> anchors;
    for (const Vector2Int &cell : GridCells(Board().GridSize())) {
        auto fits = [&](const Shape &shape) { return Fits(shape, cell); };
        // Keeps only anchors where at least one shape has room, so FindPreparedMatch has something
        // to try at each of them. With no such anchor, the board stays without a prepared move.
        if (cells[cell].isMatchable && std::any_of(shapes.shapes.begin(), shapes.shapes.end(), fits))
            anchors.push_back(cell);
    }
    if (anchors.empty())
        return;
    const std::vector<Vector2Int> painted = FindPreparedMatch(anchors, shapes);
    const int32_t color = Board().GetRandomColorIndex(false);
    for (const Vector2Int &cell : painted) {
        BlockModel *block = Board().GetBlockModel(cell, Depth());
        if (block && !block->variants.empty())
            SetColor(Board(), *block, block->variants[0], color);
        // Locked so that the second PreventMatches doesn't recolour the prepared cells. That pass
        // is needed because the new colour may match neighbours outside the painted cells; it
        // changes those instead.
        cells[cell].isLocked = true;
    }
    PreventMatches(shapes);
}

std::vector<Vector2Int> FinalizeBoard::FindPreparedMatch(const std::vector<Vector2Int> &possibleAnchors,
                                                         const MatchShapesDefinition &shapes) {
    // Anchors, sides and shapes are shuffled, so that the prepared move doesn't always turn up in
    // the same place and form.
    std::vector<Vector2Int> anchors = possibleAnchors;
    ShuffleList(anchors, Board().random);
    std::array<Vector2Int, 4> sides{Vector2Int::Up, Vector2Int::Down, Vector2Int::Left, Vector2Int::Right};
    ShuffleList(sides, Board().random);
    std::vector<const Shape *> anyOrder;
    for (const Shape &shape : shapes.shapes)
        anyOrder.push_back(&shape);
    ShuffleList(anyOrder, Board().random);

    std::vector<Vector2Int> painted;
    for (const Vector2Int &anchor : anchors) {
        for (const Shape *shape : anyOrder) {
            if (!Fits(*shape, anchor))
                continue;
            painted.clear();
            for (const ShapeModel::Root &root : shape->shapeModel.roots)
                painted.push_back(anchor + root.position);
            // MoveOneAside takes the first cell that works, so this order decides which cell of
            // the shape is left out.
            ShuffleList(painted, Board().random);
            if (MoveOneAside(painted, sides, shapes))
                return painted;
        }
    }
    // If no swap can complete a shape, returns all cells of the last shape that was tried.
    return painted;
}

bool FinalizeBoard::MoveOneAside(std::vector<Vector2Int> &painted, const std::array<Vector2Int, 4> &sides,
                                 const MatchShapesDefinition &shapes) const {
    // The cell is a reference into the list, so the exchange below alters the caller's painted
    // cells directly.
    for (Vector2Int &cell : painted) {
        if (!cells[cell].isMovable)
            continue;
        for (const Vector2Int &side : sides) {
            const Vector2Int beside = cell + side;
            // The neighbour must not be one of the painted cells: both would have the same colour,
            // and swapping them would change nothing.
            const bool isFree = cells.HasKey(beside) && cells[beside].isMovable &&
                                std::find(painted.begin(), painted.end(), beside) == painted.end();
            if (!isFree || !Board().IsPossibleSwap(cell, beside, Depth(), false, false))
                continue;
            // Suppose the shape is a row of four and a row of three counts as well. Moving an end
            // cell up leaves three in a row, so it is put back; moving the second cell up leaves
            // no row, and the player's swap brings it down to complete the four.
            const Vector2Int from = std::exchange(cell, beside);
            // The painted cells must match only after the player's swap, so they must not form any shape now.
            if (!HasShape(painted, shapes))
                return true;
            cell = from;
        }
    }
    return false;
}

// Tests the painted cells by themselves, at every anchor on the board and for all shapes, since
// the moved cell may form a different shape elsewhere. Blocks around them that happen to have the
// same colour aren't considered here.
bool FinalizeBoard::HasShape(const std::vector<Vector2Int> &painted, const MatchShapesDefinition &shapes) const {
    auto isPainted = [&](const Vector2Int &cell) {
        return std::find(painted.begin(), painted.end(), cell) != painted.end();
    };
    for (const Vector2Int &anchor : GridCells(Board().GridSize())) {
        if (std::any_of(shapes.shapes.begin(), shapes.shapes.end(),
                        [&](const Shape &shape) { return shape.shapeModel.Fits(anchor, isPainted); }))
            return true;
    }
    return false;
}

void FinalizeBoardSettings::Describe(TypeDescription<FinalizeBoardSettings> type) {
    type.Base<MechanicSettings>().Fields<&FinalizeBoardSettings::allowMatchesOnStart>();
    // MatchRules is a second base beside MechanicSettings, so its fields are added separately.
    MatchRules::DescribeIn(type);
}
DESCRIBED_TYPE(MechanicDefinitionOf<FinalizeBoard>, "MatchGame.FinalizeBoardDefinition")

}
