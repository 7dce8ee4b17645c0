#pragma once

#include "MatchGame/Mechanics/Matching/MatchCombos.h"
#include "MatchGame/Mechanics/Matching/MatchShapes.h"

namespace MatchGame {

// Rules out most moves of a board at once, so that only a few have to be looked at closely.
//
// Each colour is a set of bits, one for each cell. Shifting and combining them tests many swaps at once for completed
// shapes. Swaps that this can't judge are let through: all of them, if a block has several colours.
class MoveFilter {
public:
    // Examines the board. Call this before MayBeValid.
    void Look(const BoardModel &board, int depth, const MatchShapesDefinition &shapes, const MatchCombos &combos);
    // Whether swapping these two neighbours may do something. If both are the same cell, whether tapping it may.
    bool MayBeValid(const Vector2Int &first, const Vector2Int &second) const;

private:
    using Cells = std::vector<Vector2Int>;
    using Bits = std::vector<uint64_t>;
    // The cells that must have the same colour for a swap to complete a shape. Each number is a cell's distance, in
    // bits, from the swap's lower or left cell.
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
    // Patterns for matches that are on the board before any swap, as distances from a match's first cell. If there is
    // such a match, a swap can be valid just by adding a block to it, so no swap is ruled out.
    std::vector<Pattern> ready;
    // The number of bits for each column: one for each cell, and then some empty ones, for patterns that reach beyond
    // the board. For the same reason, `margin` empty words lie before and after the `words` that hold the columns.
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
