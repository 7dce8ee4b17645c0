/*
 * Turns a board into sets of bits and works out, 64 cells at a time, which swaps could do
 * something. Look first makes the patterns for the shapes and the board size, then fills one set
 * for each colour plus the sets for special cells and taps, and at last combines them into one
 * result set for each swap direction. MayBeValid only reads those results, so they describe the
 * board as it was at the last Look.
 */
#include "MatchGame/Mechanics/Matching/MoveFilter.h"

#include "MatchGame/Mechanics/Matching/MatchFilter.h"

namespace MatchGame {

using Key = Properties::Key;

namespace {

constexpr std::array<Vector2Int, 2> neighbors{Vector2Int(0, 1), Vector2Int(1, 0)};

using Cells = std::vector<Vector2Int>;

bool Contains(const Cells &cells, const Vector2Int &cell) {
    return std::find(cells.begin(), cells.end(), cell) != cells.end();
}

}

void MoveFilter::Prepare(const MatchShapesDefinition &shapes, const Vector2Int &size) {
    // Compares the address of the shapes, not their content, so shapes that are changed in place
    // after the first call keep their old patterns.
    if (preparedShapes == &shapes && preparedSize == size)
        return;
    preparedShapes = &shapes;
    preparedSize = size;
    const std::vector<Cells> simplest = SimplestShapes(shapes);

    // How far a pattern can reach: the greatest distance between two cells of a shape, plus 1 for the swap.
    Vector2Int reach = Vector2Int::One;
    for (const Cells &cells : simplest) {
        for (const Vector2Int &a : cells) {
            for (const Vector2Int &b : cells)
                reach = Math::Max(reach, a - b + Vector2Int::One);
        }
    }
    // For a row of three along x, reach is (3, 1). On a 9 by 9 board this gives a stride of 10, 90
    // bits in 2 words, and a margin of 31 / 64 + 2 = 2 words. The extra bits of each column keep a
    // pattern that runs past its top or bottom from reading cells of the next column.
    stride = size.y + reach.y;
    words = (size.x * stride + 63) / 64;
    margin = (reach.x * stride + reach.y) / 64 + 2;

    ready.clear();
    for (const Cells &cells : simplest) {
        Pattern &pattern = ready.emplace_back();
        for (const Vector2Int &cell : cells)
            pattern.push_back(BitOf(cell - cells[0]));
    }
    AddPatterns(simplest, Up);
    AddPatterns(simplest, Right);
}

void MoveFilter::AddPatterns(const std::vector<Cells> &simplest, Direction direction) {
    patterns[direction].clear();
    const Vector2Int neighbor = neighbors[direction];
    // Covers both ways of the swap, as either of its two blocks may be the one that completes a
    // shape.
    for (const auto &[from, to] : {std::pair(neighbor, Vector2Int::Zero), std::pair(Vector2Int::Zero, neighbor)}) {
        for (const Cells &cells : simplest) {
            // Tries each cell of the shape as the one that the moved block fills.
            for (const Vector2Int &filled : cells) {
                const Vector2Int anchor = to - filled;
                // The moved block can't complete a shape that needs the cell which it has left.
                if (Contains(cells, from - anchor))
                    continue;
                // Starts with the cell that the moved block comes from, as its colour must equal
                // that of the others. For a row of three along x with stride 10, a block that
                // moves from (1, 0) to (0, 0) and fills the last cell gives the distances 10, -20
                // and -10. If it filled the first cell, the row would need (1, 0) itself, so that
                // case is skipped above.
                Pattern &pattern = patterns[direction].emplace_back(Pattern{BitOf(from)});
                for (const Vector2Int &cell : cells) {
                    if (cell != filled)
                        pattern.push_back(BitOf(anchor + cell));
                }
            }
        }
    }
}

MoveFilter::Bits &MoveFilter::ColorSet(int32_t variantIndex) {
    const auto found = std::find(colors.begin(), colors.end(), variantIndex);
    const size_t place = found - colors.begin();
    if (found == colors.end()) {
        colors.push_back(variantIndex);
        // colors and colorSets share their indices, but colorSets may be longer. A set left from
        // an earlier board is cleared below before its first use. The returned reference holds
        // only until the next call, which may grow the list.
        if (colorSets.size() < colors.size())
            colorSets.emplace_back();
        colorSets[place].assign(words + 2 * margin, 0);
    }
    return colorSets[place];
}

void MoveFilter::Picture(const BoardModel &board, int depth, const MatchCombos &combos) {
    // Even once this becomes true the loop has to go on, because taps are still judged by their
    // own bits.
    everything = false;
    colors.clear();
    special.assign(words + 2 * margin, 0);
    taps.assign(words + 2 * margin, 0);
    for (const TileModel &tile : board.Tiles()) {
        const int32_t bit = BitOf(tile.gridKey);
        // A tile with one of these properties decides whether the block on it can match or break. A swap with this cell
        // may thus make a block able to match, so it is never ruled out.
        if (!tile.properties.empty() &&
            (tile.FindProperty(Key::Matchable, depth) || tile.FindProperty(Key::Breakable, depth)))
            Set(special, bit);
        BlockModel *block = board.GetBlockModel(tile.gridKey, depth);
        if (!block)
            continue;
        const bool isMatchable =
            block->HasColor() && board.GetBool(*block, Key::Matchable) && board.GetBool(*block, Key::Breakable);
        if (isMatchable)
            Set(ColorSet(block->VariantIndex()), bit);
        // The filter can't judge moves of blocks with several colours, nor of blocks that cover several cells.
        if (isMatchable && block->variants.size() > 1)
            everything = true;
        if (block->GridSize() != Vector2Int::One && (isMatchable || board.GetBool(*block, Key::Movable)))
            everything = true;
        if (board.GetBool(*block, Key::BreakableSingle) ||
            (combos.IsLead(block->name) && board.GetBool(*block, Key::Comboable)))
            Set(special, bit);
        if (board.GetBool(*block, Key::BreakableTap))
            Set(taps, bit);
    }
}

void MoveFilter::Combine() {
    for (Bits &set : swaps)
        set.assign(words + 2 * margin, 0);
    // Bit n of a result stands for the swap whose lower or left cell has index n. Loading from a
    // shifted index lines up the other cells with it: with stride 10, the right neighbour's bit is
    // read 10 places further on.
    for (int32_t word = 0; word < words; word++) {
        const int32_t bit = word * 64;
        uint64_t up = Load(special, bit) | Load(special, bit + BitOf(neighbors[Up]));
        uint64_t right = Load(special, bit) | Load(special, bit + BitOf(neighbors[Right]));
        for (size_t color = 0; color < colors.size(); color++) {
            const Bits &set = colorSets[color];
            for (const Pattern &pattern : patterns[Up])
                up |= LoadAll(set, pattern, bit);
            for (const Pattern &pattern : patterns[Right])
                right |= LoadAll(set, pattern, bit);
            for (const Pattern &pattern : ready)
                everything |= LoadAll(set, pattern, bit) != 0;
        }
        swaps[Up][margin + word] = up;
        swaps[Right][margin + word] = right;
    }
}

void MoveFilter::Look(const BoardModel &board, int depth, const MatchShapesDefinition &shapes,
                      const MatchCombos &combos) {
    Prepare(shapes, board.GridSize());
    Picture(board, depth, combos);
    // If everything is set, swaps keeps its old content, which MayBeValid then doesn't read.
    if (!everything)
        Combine();
}

bool MoveFilter::MayBeValid(const Vector2Int &first, const Vector2Int &second) const {
    // Comes before the test of everything, which lets through swaps but not taps.
    if (first == second)
        return IsSet(taps, BitOf(first));
    if (everything)
        return true;
    // For neighbours this is one of the two cells, so the order of the arguments doesn't matter:
    // (3, 5) and (3, 4) both lead to the Up bit of (3, 4).
    const Vector2Int lower = Math::Min(first, second);
    return IsSet(swaps[first.x == second.x ? Up : Right], BitOf(lower));
}

}
