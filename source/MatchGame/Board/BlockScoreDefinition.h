#pragma once

#include "MatchGame/Board/BlockDefinition.h"

#include <unordered_map>

namespace MatchGame {

// Points for each kind of block, by itself and in a match.
class BlockScoreDefinition : public NamedAsset {
public:
    struct BlockScore {
        Ref<BlockDefinition> blockDefinition;
        int32_t score = 0;
        static void Describe(TypeDescription<BlockScore> type);
    };
    using Scores = std::unordered_map<std::string, int32_t>;

    std::vector<BlockScore> blocks;
    std::vector<BlockScore> matches;

    // The scores by the names of the blocks. A name that is listed twice throws a DuplicateKeyError.
    Scores BlocksDictionary() const { return ByName(blocks); }
    Scores MatchesDictionary() const { return ByName(matches); }
    static void Describe(TypeDescription<BlockScoreDefinition> type);

private:
    static Scores ByName(const std::vector<BlockScore> &list);
};

}
