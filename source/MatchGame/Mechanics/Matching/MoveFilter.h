#pragma once

#include "MatchGame/Mechanics/Matching/MatchCombos.h"
#include "MatchGame/Mechanics/Matching/MatchShapes.h"

namespace MatchGame {

// Rules out most moves of a board at once, so that only a few have to be looked at closely.
//
// Each colour is a set of bits, one for each cell. A swap completes a shape when the shape's other cells and the moved
// block lie at certain distances from the swapped cells, so a few shifts tell it for all cells together. Whatever is
// not as simple as that, such as blocks of several colours, is let through.
class MoveFilter {
public:
    // Examines the board. Call this before MayBeValid.
    void Look(const BoardModel &board, int depth, const MatchShapesDefinition &shapes, const MatchCombos &combos);
    // Whether the swap of two neighbours, or the tap on a cell that is given twice, may do something.
    bool MayBeValid(const Vector2Int &first, const Vector2Int &second) const;

private:
    using Cells = std::vector<Vector2Int>;
    using Bits = std::vector<uint64_t>;
    // Distances in bits from the lower or left cell of a swap. If all of the cells there are of one colour, the swap
    // does something.
    using Pattern = std::vector<int32_t>;
    enum Direction { Up, Right };

    void Prepare(const MatchShapesDefinition &shapes, const Vector2Int &size);
    void AddPatterns(const std::vector<Cells> &matches, Direction direction);
    void Picture(const BoardModel &board, int depth, const MatchCombos &combos);
    void Combine();
    Bits &ColorSet(int32_t variantIndex);

    int32_t BitOf(const Vector2Int &cell) const { return cell.x * stride + cell.y; }
    void Set(Bits &bits, int32_t bit) const { bits[margin + (bit >> 6)] |= uint64_t(1) << (bit & 63); }
    bool IsSet(const Bits &bits, int32_t bit) const { return bits[margin + (bit >> 6)] >> (bit & 63) & 1; }
    // Returns 64 bits from this index on.
    uint64_t Load(const Bits &bits, int32_t bit) const {
        const uint64_t *word = &bits[margin + (bit >> 6)];
        const int32_t shift = bit & 63;
        return shift ? word[0] >> shift | word[1] << (64 - shift) : word[0];
    }
    uint64_t LoadAll(const Bits &bits, const Pattern &pattern, int32_t bit) const {
        uint64_t all = ~uint64_t(0);
        for (int32_t distance : pattern)
            all &= Load(bits, bit + distance);
        return all;
    }

    // The shapes and the board size that the patterns were made for.
    const MatchShapesDefinition *preparedShapes = nullptr;
    Vector2Int preparedSize;
    std::array<std::vector<Pattern>, 2> patterns;
    // Patterns of complete shapes. If the board has one of these already, any move may do something.
    std::vector<Pattern> ready;
    // The number of bits from column to column. Cells between the columns are always empty, and so are the words of the
    // margin before and after all cells.
    int32_t stride = 0;
    int32_t words = 0;
    int32_t margin = 0;

    bool everything = false;
    std::vector<int32_t> colors;
    // A set of cells for each colour. Sets that aren't in use keep their memory for the next board.
    std::vector<Bits> colorSets;
    Bits special;
    Bits taps;
    std::array<Bits, 2> swaps;
};

}
