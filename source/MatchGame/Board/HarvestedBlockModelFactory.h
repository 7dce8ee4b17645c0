#pragma once

#include "MatchGame/Board/BlockModelFactory.h"
#include "MatchGame/Board/Directions.h"

namespace MatchGame {

// Refills one tile with the blocks that were left on the level's previous board, which adjoins this one.
class HarvestedBlockModelFactory : public BlockModelFactory {
public:
    // factoryCubeKey is the cell to refill, at the board's default depth. The offsets are the positions of the two
    // boards in the level.
    HarvestedBlockModelFactory(BoardModel &board, const Vector3Int &factoryCubeKey,
                               const Vector2Int &currentBoardOffset, const Vector2Int &priorBoardOffset,
                               Directions::Key direction, bool enforceDirection);

    Vector2Int GridKey() const { return factoryCubeKey.XY(); }
    const BlockData *GetBlockData(RandomGenerator &) override { return nullptr; }
    using BlockModelFactory::Create;
    BlockModel *Create(RandomGenerator &random) override;

private:
    BlockModel *Harvest(int32_t column, RandomGenerator &random);
    void LocalizeColors(BlockModel &block, RandomGenerator &random);

    Vector3Int factoryCubeKey;
    Vector2Int currentBoardOffset;
    Vector2Int priorBoardOffset;
    Directions::Key direction;
    bool enforceDirection;
    std::vector<int32_t> colorIndexes;
};

}
