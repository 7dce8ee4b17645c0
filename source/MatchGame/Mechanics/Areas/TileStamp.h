#pragma once

#include "MatchGame/Board/BoardModel.h"

namespace MatchGame {

// Puts properties on the tiles that a block covers, and remembers these, to remove the properties when the block has
// moved or is gone.
class TileStamp {
public:
    explicit TileStamp(const BlockModel &block)
        : ownerKey(block.key), gridKey(block.GridKey()), gridSize(block.GridSize()) {}

    int32_t OwnerKey() const { return ownerKey; }
    bool IsLarge() const { return gridSize.x > 1 || gridSize.y > 1; }

    void Lay(const BoardModel &board, std::span<const TilePropertyValue> values) const {
        ForEachTile(board, [&](TileModel &tile) { tile.AddTileProperties(values, ownerKey); });
    }
    void Lift(const BoardModel &board) const {
        ForEachTile(board, [&](TileModel &tile) { tile.RemoveTileProperties(ownerKey); });
    }
    template <typename Visitor>
    void ForEachTile(const BoardModel &board, Visitor visit) const {
        for (const Vector2Int &offset : GridCells(gridSize)) {
            if (TileModel *tile = board.TryGetTileModel(gridKey + Vector2Int(offset.x, -offset.y)))
                visit(*tile);
        }
    }

private:
    int32_t ownerKey;
    Vector2Int gridKey;
    Vector2Int gridSize;
};

}
