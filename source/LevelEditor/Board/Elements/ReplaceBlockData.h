#pragma once

#include "LevelEditor/Fields/EnablableItemInfo.h"
#include "MatchGame/Board/BlockDefinition.h"

#include <deque>
#include <optional>

namespace LevelEditor {

// Lists which blocks replace others, for tools that rework boards.
class ReplaceBlockData final : public DataAsset {
public:
    struct PerVariantReplacementData : EnablableItemInfo {
        // The variants that a block must have to be replaced, in the block's order. A null entry accepts any variant.
        std::vector<Ref<MatchGame::VariantDefinition>> fromVariants;
        // The replacements, in the order in which they are to be used.
        std::vector<MatchGame::BlockData> blockDataList;

        static void Describe(TypeDescription<PerVariantReplacementData> type);
    };

    struct PerBlockReplacementData {
        using Queue = std::deque<MatchGame::BlockData>;

        Ref<MatchGame::BlockDefinition> fromBlock;
        // The first entry that fits is used.
        std::vector<PerVariantReplacementData> variantDataList;

        // Returns the replacements for the block; nullopt if no entry fits. Only pass blocks of the kind fromBlock, as
        // this isn't checked.
        std::optional<Queue> FindReplacementBlockData(const MatchGame::BlockModel *block) const;
        static void Describe(TypeDescription<PerBlockReplacementData> type);
    };

    std::string description;
    std::vector<PerBlockReplacementData> newBlockData;

    static void Describe(TypeDescription<ReplaceBlockData> type);
};

}
