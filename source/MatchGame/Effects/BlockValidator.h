#pragma once

#include "MatchGame/Board/BoardModel.h"

namespace MatchGame {

// Decides which blocks an effect may reach. It keeps no state: each run of the effect passes its own list of the blocks
// that it has met.
class ScriptableBlockValidator : public NamedAsset {
public:
    using Memory = TurnList<const BlockModel *>;

    virtual bool IsValid(BlockModel &block, BoardModel &board, Memory &seen) const = 0;
    static void Describe(TypeDescription<ScriptableBlockValidator> type);
};

// Accepts each block of the listed kinds only once, and all other blocks always. Blocks that form a group count as one.
class CacheBlockCheckExistValidator : public ScriptableBlockValidator {
public:
    std::vector<Ref<BlockDefinition>> targetBlockDefinitions;
    // If the tile redirects hits to another depth: whether the block there is checked instead.
    bool allowInterceptDepth = false;

    bool IsValid(BlockModel &block, BoardModel &board, Memory &seen) const override;
    static void Describe(TypeDescription<CacheBlockCheckExistValidator> type);
};

}
