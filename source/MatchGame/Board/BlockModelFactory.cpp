/*
 * Turns the data that a factory chooses into a live block. Create gets the data from the derived
 * class, and CreateBlock builds the model, settles the open colours layer by layer and finalizes
 * each look. One ColorChoice serves all layers of a block, so it can remember which colours are
 * taken. Initialize must run before Create, which uses the board pointer.
 */
#include "MatchGame/Board/BlockModelFactory.h"

#include "MatchGame/Board/BoardModel.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void BlockModelFactory::Initialize(BoardModel &newBoard, int32_t newInstanceId, int32_t dynamicRatio) {
    board = &newBoard;
    instanceId = newInstanceId;
}

BlockModel *BlockModelFactory::Create() { return Create(board->random); }

BlockModel *BlockModelFactory::Create(RandomGenerator &random) {
    const BlockData *data = GetBlockData(random);
    return data && data->blockDefinition ? &CreateBlock(*data, *board, random) : nullptr;
}

namespace {

// Chooses the colours that a new block leaves open.
class ColorChoice {
public:
    ColorChoice(BlockModel &block, BoardModel &board)
        : block(block), board(board),
          ignoresLowWeighted(!board.GetProperties().GetBoolFromBlockName(block.name, Properties::Key::Matchable)) {}

    // Returns the index of the chosen colour, or -1 if the variant keeps its own.
    int32_t For(const Variant &variant) {
        const Properties &properties = board.GetProperties();
        if (properties.GetBoolFromVariantName(variant.name, Properties::Key::VariantAny))
            return NextAny();
        if (!properties.GetBoolFromVariantName(variant.name, Properties::Key::VariantRandom))
            return -1;
        // Layers with the same RandomId get the same shared colour. With three shared colours, id
        // 1 takes shared[1], while id 7 lies outside and falls back to shared[0].
        const std::vector<int32_t> &shared = board.SharedRandomIndexList();
        if (shared.empty())
            return -1;
        const int32_t id = GetDataField(variant.dataFields, BlockDataField::Key::RandomId);
        return shared[IsInside(id, static_cast<int>(shared.size())) ? id : 0];
    }

private:
    int32_t NextAny() {
        // The list is made once per block, at the first layer that takes any colour. It leaves out
        // the colours that the block's layers have at that moment.
        if (!hasList && board.GetProperties().GetBoolFromBlockName(block.name, Properties::Key::UniqueVariants)) {
            board.GetRandomColorIndexList(unusedColors, ignoresLowWeighted, true);
            for (const Variant &variant : block.variants) {
                const auto used = std::find(unusedColors.begin(), unusedColors.end(), variant.index);
                if (used != unusedColors.end())
                    unusedColors.erase(used);
            }
        }
        hasList = true;
        // Without unique variants, or when the unused colours have run out, the board picks freely
        // and colours may repeat.
        if (unusedColors.empty())
            return board.GetRandomColorIndex(ignoresLowWeighted);
        const int32_t color = unusedColors.front();
        unusedColors.erase(unusedColors.begin());
        return color;
    }

    BlockModel &block;
    BoardModel &board;
    bool ignoresLowWeighted;
    bool hasList = false;
    std::vector<int32_t> unusedColors;
};

}

BlockModel &BlockModelFactory::CreateBlock(const BlockData &data, BoardModel &board, RandomGenerator &random) {
    BlockModel &block = data.blockDefinition->CreateModel(data, board);
    const BlockDefinition *kind = board.GetBlockDefinition(block.name);
    ColorChoice colors(block, board);
    for (Variant &variant : block.variants) {
        const int32_t color = colors.For(variant);
        // A colour for which the block's definition has no variant leaves the layer as it is. The
        // definition must change before Finalize, which chooses the look of the layer's current
        // kind.
        if (const VariantDefinition *colored = color >= 0 && kind ? kind->TryGetVariant(color) : nullptr)
            variant.SyncDefinition(*colored);
        variant.Finalize(random);
    }
    return block;
}

void BlockModelFactoryDefinition::Describe(TypeDescription<BlockModelFactoryDefinition> type) {
    type.Base<NamedAsset>().Fields<&BlockModelFactoryDefinition::unique>();
}

}
