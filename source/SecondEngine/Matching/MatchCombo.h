#pragma once

#include "SecondEngine/Core/Block.h"

namespace PuzzleGame {

// Two kinds of blocks that do something together when they are swapped.
class MatchCombo final : public DataAsset {
public:
    Ref<BlockDefinition> block0, block1;
    // Only with the first kind first.
    bool orderMatters = false;
    bool hasPrimary = false;

    // In either order.
    bool IsCombo(const Block &first, const Block &second) const;
    bool IsCombo(const Block::Pair &pair) const { return IsCombo(pair.block0, pair.block1); }

    static void Describe(TypeDescription<MatchCombo> type);
};

}
