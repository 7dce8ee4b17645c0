/*
 * Turns a list of block scores into a lookup by block name, and rejects a list that scores the
 * same name twice.
 */
#include "MatchGame/Board/BlockScoreDefinition.h"

#include "Foundation/Describe.h"

namespace MatchGame {

BlockScoreDefinition::Scores BlockScoreDefinition::ByName(const std::vector<BlockScore> &list) {
    Scores scores;
    for (const BlockScore &entry : list) {
        // Entries without a block are skipped. As emplace never overwrites, a false result means
        // that the name is already there, even if both scores are equal.
        if (entry.blockDefinition && !scores.emplace(entry.blockDefinition->Name(), entry.score).second)
            throw DuplicateKeyError("A block has two scores: " + entry.blockDefinition->Name());
    }
    return scores;
}

void BlockScoreDefinition::BlockScore::Describe(TypeDescription<BlockScore> type) {
    type.Fields<&BlockScore::blockDefinition, &BlockScore::score>();
}
void BlockScoreDefinition::Describe(TypeDescription<BlockScoreDefinition> type) {
    type.Base<NamedAsset>().Fields<&BlockScoreDefinition::blocks, &BlockScoreDefinition::matches>();
}
DESCRIBED_TYPE(BlockScoreDefinition, "MatchGame.BlockScoreDefinition")

}
