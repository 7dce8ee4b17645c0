/*
 * Moves leftover blocks from the prior board onto this one. Create maps its cell to a column of
 * that board and tries it, then the columns beside it. Harvest copies the first harvestable block
 * it meets there and removes the original, so later calls reach further in. LocalizeColors then
 * replaces colours that aren't in this board's list.
 */
#include "MatchGame/Board/HarvestedBlockModelFactory.h"

#include "MatchGame/Board/BoardModel.h"

namespace MatchGame {

HarvestedBlockModelFactory::HarvestedBlockModelFactory(BoardModel &board, const Vector3Int &factoryCubeKey,
                                                       const Vector2Int &currentBoardOffset,
                                                       const Vector2Int &priorBoardOffset, Directions::Key direction,
                                                       bool enforceDirection)
    : factoryCubeKey(factoryCubeKey), currentBoardOffset(currentBoardOffset), priorBoardOffset(priorBoardOffset),
      direction(direction), enforceDirection(enforceDirection) {
    Initialize(board, 0, 0);
}

BlockModel *HarvestedBlockModelFactory::Create(RandomGenerator &random) {
    if (!Board().PriorBoard())
        return nullptr;
    // Converts by way of the level's coordinates: x 2 on a board at 5, with the prior one at 3, is
    // column 4. The loop then tries 4, 3 and 5.
    const int32_t column = factoryCubeKey.x + currentBoardOffset.x - priorBoardOffset.x;
    for (int32_t shift : {0, -1, 1}) {
        if (BlockModel *block = Harvest(column + shift, random))
            return block;
    }
    return nullptr;
}

BlockModel *HarvestedBlockModelFactory::Harvest(int32_t column, RandomGenerator &random) {
    BoardModel &prior = *Board().PriorBoard();
    const int32_t height = prior.Size().y;
    const bool movedOn = priorBoardOffset.y < currentBoardOffset.y;
    if (!IsInside(column, prior.Size().x) || !IsInside(factoryCubeKey.z, prior.Size().z))
        return nullptr;
    // An enforced direction rules out S if the prior board lies at a smaller y, otherwise N. Equal
    // offsets count as otherwise.
    if (enforceDirection && direction == (movedOn ? Directions::Key::S : Directions::Key::N))
        return nullptr;
    // Searches the column of the prior board, beginning at the edge where the current board adjoins it.
    for (int32_t i = 0; i < height; i++) {
        const Vector3Int cubeKey(column, movedOn ? height - 1 - i : i, factoryCubeKey.z);
        BlockModel *block = prior.GetBlockModel(cubeKey, true);
        if (!block || prior.GetIntFromBlock(*block, Properties::Key::Harvestable) != 1)
            continue;
        // The original is read here, so its cell may only be cleared afterwards.
        BlockModel &harvested = Board().CreateBlock(*block);
        prior.SetBlockModel(cubeKey, nullptr);
        harvested.cubeKey = {};
        LocalizeColors(harvested, random);
        return &harvested;
    }
    return nullptr;
}

void HarvestedBlockModelFactory::LocalizeColors(BlockModel &block, RandomGenerator &random) {
    // Filled at the first harvest and kept for later ones.
    if (colorIndexes.empty())
        Board().GetRandomColorIndexList(colorIndexes, false, false, random);
    const BlockDefinition *kind = Board().GetBlockDefinition(block.name);
    for (Variant &variant : block.variants) {
        if (std::find(colorIndexes.begin(), colorIndexes.end(), variant.index) != colorIndexes.end())
            continue;
        const int32_t color = Board().GetRandomColorIndex(false, random);
        // Without a definition, or a variant of the drawn colour, the old variant stays.
        if (const VariantDefinition *colored = kind ? kind->TryGetVariant(color) : nullptr)
            variant.SyncDefinition(*colored);
    }
}

}
