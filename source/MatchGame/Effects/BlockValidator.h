#pragma once

#include "MatchGame/Board/BoardModel.h"

namespace MatchGame {

// Says which blocks an effect may take. What it has seen belongs to one firing of the effect, which lends it a memory.
class ScriptableBlockValidator : public NamedAsset {
public:
    using Memory = TurnList<const BlockModel *>;

    virtual bool IsValid(BlockModel &block, BoardModel &board, Memory &seen) const = 0;
    static void Describe(TypeDescription<ScriptableBlockValidator> type);
};

// Takes each block of the listed kinds once, and all others always. Blocks that form a group count as one.
class CacheBlockCheckExistValidator : public ScriptableBlockValidator {
public:
    std::vector<Ref<BlockDefinition>> targetBlockDefinitions;
    // Looks at the block to which the tile redirects, where there is one.
    bool allowInterceptDepth = false;

    bool IsValid(BlockModel &block, BoardModel &board, Memory &seen) const override;
    static void Describe(TypeDescription<CacheBlockCheckExistValidator> type);
};

}
