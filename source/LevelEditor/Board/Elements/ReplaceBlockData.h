#pragma once

#include "LevelEditor/Fields/EnablableItemInfo.h"
#include "MatchGame/Board/BlockDefinition.h"

#include <deque>
#include <optional>

namespace LevelEditor {

// Which blocks take the place of others, for tools that rework boards.
class ReplaceBlockData final : public DataAsset {
public:
    struct PerVariantReplacementData : EnablableItemInfo {
        // By the place of the variant in the block. An empty one accepts any.
        std::vector<Ref<MatchGame::VariantDefinition>> fromVariants;
        // In the order in which they are to be used.
        std::vector<MatchGame::BlockData> blockDataList;

        static void Describe(TypeDescription<PerVariantReplacementData> type);
    };

    struct PerBlockReplacementData {
        using Queue = std::deque<MatchGame::BlockData>;

        Ref<MatchGame::BlockDefinition> fromBlock;
        // The first one that fits counts.
        std::vector<PerVariantReplacementData> variantDataList;

        // For a block of that kind, which isn't asked again. None where nothing fits.
        std::optional<Queue> FindReplacementBlockData(const MatchGame::BlockModel *block) const;
        static void Describe(TypeDescription<PerBlockReplacementData> type);
    };

    std::string description;
    std::vector<PerBlockReplacementData> newBlockData;

    static void Describe(TypeDescription<ReplaceBlockData> type);
};

}
