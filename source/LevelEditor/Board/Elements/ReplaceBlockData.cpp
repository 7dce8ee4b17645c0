/*
 * Finds the replacements for a block by testing its variants against a list of entries and copying
 * the blocks of the first enabled entry that fits.
 */
#include "LevelEditor/Board/Elements/ReplaceBlockData.h"

#include "Foundation/Describe.h"
#include "MatchGame/Board/BlockModel.h"

#include <algorithm>

namespace LevelEditor {

static bool Accepts(const ReplaceBlockData::PerVariantReplacementData &entry, const MatchGame::BlockModel &block) {
    // Only positions that both lists have are compared. The wanted variants null, A accept a block
    // with X, A, B, and also one with just X. An entry without wanted variants accepts any block.
    const size_t count = std::min<size_t>(block.variants.size(), entry.fromVariants.size());
    for (size_t i = 0; i < count; ++i) {
        const Ref<MatchGame::VariantDefinition> &wanted = entry.fromVariants[i];
        if (wanted && block.variants[i].name != wanted->Id())
            return false;
    }
    return true;
}

std::optional<ReplaceBlockData::PerBlockReplacementData::Queue>
ReplaceBlockData::PerBlockReplacementData::FindReplacementBlockData(const MatchGame::BlockModel *block) const {
    if (!fromBlock || !block)
        return {};
    const auto found = std::ranges::find_if(
        variantDataList, [&](const auto &entry) { return entry.Enabled() && Accepts(entry, *block); });
    if (found == variantDataList.end())
        return {};
    // The queue is a copy, so the caller can take blocks from it without changing the asset. An
    // entry that fits but lists no blocks gives an empty queue, not nullopt.
    return Queue(found->blockDataList.begin(), found->blockDataList.end());
}

void ReplaceBlockData::PerVariantReplacementData::Describe(TypeDescription<PerVariantReplacementData> type) {
    type.Base<EnablableItemInfo>()
        .Fields<&PerVariantReplacementData::fromVariants, &PerVariantReplacementData::blockDataList>();
}
void ReplaceBlockData::PerBlockReplacementData::Describe(TypeDescription<PerBlockReplacementData> type) {
    type.Fields<&PerBlockReplacementData::fromBlock, &PerBlockReplacementData::variantDataList>();
}
void ReplaceBlockData::Describe(TypeDescription<ReplaceBlockData> type) {
    type.Base<DataAsset>().Fields<&ReplaceBlockData::description, &ReplaceBlockData::newBlockData>();
}
DESCRIBED_TYPE(ReplaceBlockData, "LevelEditor.ReplaceBlockData")

}
