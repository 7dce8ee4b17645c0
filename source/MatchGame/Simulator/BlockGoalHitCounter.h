#pragma once

#include "MatchGame/Board/BoardModel.h"

namespace MatchGame {

// Estimates how many hits a goal for one kind of block still needs, as a block may take several.
class HitCounter : public NamedAsset {
public:
    // Cells that a counter remembers from the start of the level. The simulator stores them, and clones copy them.
    using Start = std::vector<Vector2Int>;

    virtual Start Initialize(BoardModel &board) const { return {}; }
    // blockCount is how many blocks a goal still needs.
    virtual int32_t GetHitCount(const BlockDefinition &block, BoardModel &board, int32_t blockCount,
                                const Start &start) const = 0;
    static void Describe(TypeDescription<HitCounter> type);
};

// Counts one hit for each block on the board.
class BoardHitCounter : public HitCounter {
public:
    int32_t GetHitCount(const BlockDefinition &block, BoardModel &board, int32_t blockCount,
                        const Start &start) const override;
    static void Describe(TypeDescription<BoardHitCounter> type);
};

// A list of hit counters, each for one kind of block.
class BlockGoalHitCounter : public NamedAsset {
public:
    struct Entry {
        Ref<BlockDefinition> blockDefinition;
        Ref<HitCounter> hitCounter;
        static void Describe(TypeDescription<Entry> type);
    };
    using Starts = std::vector<HitCounter::Start>;

    std::vector<Entry> blockHitCounterList;

    // Returns what the hit counters must remember from the start of the level. Pass it to TryGetBlockHitCount. Throws a
    // DuplicateKeyError if a kind of block is listed twice.
    Starts Initialize(BoardModel &board) const;
    // Returns nullopt for a kind without a counter.
    std::optional<int32_t> TryGetBlockHitCount(const BlockDefinition &block, BoardModel &board, int32_t blockCount,
                                               const Starts &starts) const;
    static void Describe(TypeDescription<BlockGoalHitCounter> type);
};

}
