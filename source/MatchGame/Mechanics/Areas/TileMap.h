#pragma once

#include "MatchGame/Commands/TileMapCommands.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct TileMapSettings : MechanicSettings {
    Ref<BlockDefinition> tileBlock;
    // Whether Apply() redraws all tileBlocks. It then always reports a change, so as a normal step of a turn it would
    // be repeated until the turn is broken off.
    bool enableApply = false;
    static void Describe(TypeDescription<TileMapSettings> type);
};

struct TileMapState {
    struct Order {
        BlockId block;
        int32_t last;
    };

    // The `order` of each block's last UpdateTileMapView command. The next command for the same block gets the next
    // number.
    std::vector<Order> blockKeyOrderMap;
};

// Has the blocks of one kind drawn as one surface: each is told of its neighbours whenever they change.
class TileMap final : public MechanicOf<TileMapSettings, TileMapState>,
                      public Mechanic::IBreakBlockObserver,
                      public Mechanic::ICreatedBlockObserver {
public:
    using Neighbors = UpdateTileMapView::Neighbors;
    using MechanicOf::MechanicOf;

    void Initialize() override { isEnabled = Board().CountBlocksWithName(IdOf(settings.tileBlock)) > 0; }
    void FinalizeVisual(Queue &queue) override;
    bool Apply(Queue &queue) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void OnCreatedBlock(BlockModel &block, uint32_t delay, Queue &queue) override;

private:
    // Returns the block at this offset from `origin` if it is a tileBlock, otherwise null.
    const BlockModel *TileAt(const BlockModel &origin, const Vector2Int &offset) const;
    Neighbors BuildNeighbors(const BlockModel &tile, const BlockModel *ignoreBlock) const;
    int32_t NextOrder(const BlockModel &tile);

    void BuildTileMap(Queue &queue);
    void BuildNeighborsListAndSendCommand(const BlockModel &tile, Queue &queue, const BlockModel *ignoreBlock,
                                          uint32_t delay);
    void UpdateNeighboringTiles(const BlockModel &origin, Queue &queue, const BlockModel *ignoreBlock, uint32_t delay);

    Blocks activeTiles;
};

}
