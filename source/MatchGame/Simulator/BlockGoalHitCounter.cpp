/*
 * Finds the hit counter for a kind of block and lets it estimate the hits that a goal still needs.
 * Initialize returns one start per list entry, and TryGetBlockHitCount picks the start by the
 * entry's index, so the list must stay the same between the two calls.
 */
#include "MatchGame/Simulator/BlockGoalHitCounter.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// Ignores the goal's own count and the start: the result is the number of blocks on the board with
// this block's id.
int32_t BoardHitCounter::GetHitCount(const BlockDefinition &block, BoardModel &board, int32_t, const Start &) const {
    return board.CountBlocksWithName(block.Id());
}

BlockGoalHitCounter::Starts BlockGoalHitCounter::Initialize(BoardModel &board) const {
    Starts starts;
    for (const Entry &entry : blockHitCounterList) {
        const auto isSame = [&](const Entry &other) { return other.blockDefinition == entry.blockDefinition; };
        // Each entry also matches itself, so a count of 1 is normal and 2 means a duplicate.
        if (std::count_if(blockHitCounterList.begin(), blockHitCounterList.end(), isSame) > 1)
            throw DuplicateKeyError("A block has two hit counters in " + Name());
        // An entry without a counter still adds an empty start, or the indices of later entries
        // would shift.
        starts.push_back(entry.hitCounter ? entry.hitCounter->Initialize(board) : HitCounter::Start());
    }
    return starts;
}

std::optional<int32_t> BlockGoalHitCounter::TryGetBlockHitCount(const BlockDefinition &block, BoardModel &board,
                                                                int32_t blockCount, const Starts &starts) const {
    for (size_t i = 0; i < blockHitCounterList.size(); i++) {
        const Entry &entry = blockHitCounterList[i];
        // Definitions are compared by address, not by id.
        if (entry.blockDefinition.Get() == &block && entry.hitCounter)
            return entry.hitCounter->GetHitCount(block, board, blockCount, starts[i]);
    }
    return std::nullopt;
}

void HitCounter::Describe(TypeDescription<HitCounter> type) { type.Base<NamedAsset>(); }
void BoardHitCounter::Describe(TypeDescription<BoardHitCounter> type) { type.Base<HitCounter>(); }
DESCRIBED_TYPE(BoardHitCounter, "MatchGame.BoardHitCounter")

void BlockGoalHitCounter::Entry::Describe(TypeDescription<Entry> type) {
    type.Fields<&Entry::blockDefinition, &Entry::hitCounter>();
}
void BlockGoalHitCounter::Describe(TypeDescription<BlockGoalHitCounter> type) {
    type.Base<NamedAsset>().Fields<&BlockGoalHitCounter::blockHitCounterList>();
}
DESCRIBED_TYPE(BlockGoalHitCounter, "MatchGame.BlockGoalHitCounter")

}
