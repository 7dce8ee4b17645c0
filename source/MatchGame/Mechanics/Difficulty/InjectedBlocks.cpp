/*
 * Builds a weighted list of extra blocks from spawn data and draws from it. AddBlockWeight
 * resolves the names against the board's definitions once, so Create only has to pick an entry and
 * have the block made. Blocks that are disabled at the time of the draw are passed over without
 * leaving the list.
 */
#include "MatchGame/Mechanics/Difficulty/InjectedBlocks.h"

#include "MatchGame/Board/BoardDefinition.h"
#include "MatchGame/Board/BoardModel.h"

namespace MatchGame {

namespace {

template <typename Assets>
auto FindNamed(const Assets &assets, const std::string &name) {
    // Skips null assets and takes the first match; without one the result is a null reference.
    const auto found = std::ranges::find_if(assets, [&](const auto &asset) { return asset && asset->Name() == name; });
    return found != assets.end() ? *found : std::ranges::range_value_t<Assets>();
}

bool TakesBoardColor(const BoardModel &board, const VariantDefinition &variant) {
    const Properties &properties = board.GetProperties();
    return properties.GetBoolFromVariantName(variant.Id(), Properties::Key::VariantAny) ||
           properties.GetBoolFromVariantName(variant.Id(), Properties::Key::VariantRandom);
}

}

InjectedBlocks::InjectedBlocks(const BoardModel &board, std::span<const int32_t> colorIndices,
                               std::span<const SpawnData> spawns) {
    for (const SpawnData &spawn : spawns)
        AddBlockWeight(board, colorIndices, spawn, spawn.weight);
}

void InjectedBlocks::AddBlockWeight(const BoardModel &board, std::span<const int32_t> colorIndices,
                                    const SpawnData &spawn, int32_t weight) {
    // Cuts the weight so that the total can't overflow: at 2147483600, a weight of 100 is reduced
    // to 47. This also bounds the sum in Create.
    weight = std::min(weight, std::numeric_limits<int32_t>::max() - totalWeight);
    if (weight <= 0)
        return;
    totalWeight += weight;
    const Ref<BlockDefinition> kind = FindNamed(board.Definition().blockDefinitions, spawn.blockType);
    const Ref<VariantDefinition> variant = kind ? FindNamed(kind->VariantDefinitions(), spawn.variantType) : nullptr;
    if (!variant)
        return;
    const bool isUsed = std::ranges::find(colorIndices, variant->index) != colorIndices.end();
    // A variant that takes its colour from the board needs no colour index of its own.
    if (variant->hasColor && !isUsed && !TakesBoardColor(board, *variant))
        return;

    BlockVariantData layers{.variantDefinition = variant, .hp = 0};
    // Adds up the layers: hp of 1, 1 and 2 make a block with 4.
    for (const VariantData &layer : variant->data)
        layers.hp += layer.hp;
    blocks.push_back({.block = {.blockDefinition = kind, .variants = {layers}}, .weight = weight});
}

BlockModel *InjectedBlocks::Create(BoardModel &board) const {
    const auto weightOf = [&](const RandomBlockModelFactory::BlockWeight &entry) {
        return board.spawningState.IsBlockDisabled(entry.block) ? 0 : entry.weight;
    };
    int32_t total = 0;
    for (const auto &entry : blocks)
        total += weightOf(entry);
    if (total == 0)
        return nullptr;
    int32_t roll = board.random.NextInt(0, total);
    // Subtracts the weights in turn until the roll falls below 0. With weights 3 and 5, a roll of
    // 4 goes to 1 and then -4, so the second is drawn. A disabled block subtracts 0 and can't be
    // drawn.
    const auto drawn = std::ranges::find_if(blocks, [&](const auto &entry) { return (roll -= weightOf(entry)) < 0; });
    return &BlockModelFactory::CreateBlock(drawn->block, board, board.random);
}

}
