#pragma once

#include "MatchGame/Board/BoardModel.h"

namespace MatchGame {

// Estimates how many hits the blocks of a kind still need, where one hit for each would be too few.
class HitCounter : public NamedAsset {
public:
    // What a simulator keeps for the counter from its start on; a clone has the same.
    using Start = std::vector<Vector2Int>;

    virtual Start Initialize(BoardModel &board) const { return {}; }
    // The block count is what a goal still wants.
    virtual int32_t GetHitCount(const BlockDefinition &block, BoardModel &board, int32_t blockCount,
                                const Start &start) const = 0;
    static void Describe(TypeDescription<HitCounter> type);
};

// One for each block on the board.
class BoardHitCounter : public HitCounter {
public:
    int32_t GetHitCount(const BlockDefinition &block, BoardModel &board, int32_t blockCount,
                        const Start &start) const override;
    static void Describe(TypeDescription<BoardHitCounter> type);
};

// Which kinds of blocks have a counter of their own.
class BlockGoalHitCounter : public NamedAsset {
public:
    struct Entry {
        Ref<BlockDefinition> blockDefinition;
        Ref<HitCounter> hitCounter;
        static void Describe(TypeDescription<Entry> type);
    };
    using Starts = std::vector<HitCounter::Start>;

    std::vector<Entry> blockHitCounterList;

    // A kind that is listed twice throws a DuplicateKeyError.
    Starts Initialize(BoardModel &board) const;
    // None for a kind without a counter.
    std::optional<int32_t> TryGetBlockHitCount(const BlockDefinition &block, BoardModel &board, int32_t blockCount,
                                               const Starts &starts) const;
    static void Describe(TypeDescription<BlockGoalHitCounter> type);
};

}
