#pragma once

#include "MatchGame/Mechanics/Areas/TileStamp.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct TilePropertiesData {
    Ref<BlockDefinition> block;
    std::vector<TilePropertyValue> tileProperties;
    static void Describe(TypeDescription<TilePropertiesData> type);
};

struct TemporaryTilePropertiesSettings : MechanicSettings {
    // If several entries are for the same block, only the last one counts.
    std::vector<TilePropertiesData> tileModifiers;
    static void Describe(TypeDescription<TemporaryTilePropertiesSettings> type);
};

struct TemporaryTilePropertiesState {
    // The tiles on which each block has last put its properties.
    std::vector<TileStamp> activeTileModifyingBlocks;
};

// Blocks that move, and give the tiles under them other properties. The properties are removed for each refill, and put
// back at each step and at the end of the turn.
class TemporaryTileProperties final : public MechanicOf<TemporaryTilePropertiesSettings, TemporaryTilePropertiesState>,
                                      public Mechanic::ICreateBlockObserver,
                                      public Mechanic::IResolveEndObserver,
                                      public Mechanic::IPopulateObserver,
                                      public Mechanic::IBreakBlockObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override { InitTileModifiers(); }
    void Finalize(Queue &) override { OnDirtyBoard(); }
    bool Apply(Queue &queue) override;

    void OnCreateBlock(BlockModel &block, bool addedToCube) override;
    void OnResolveEnd(Queue &, bool) override { OnDirtyBoard(); }
    void OnPopulate(Queue &) override { UnBlockTiles(); }
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    // Puts the properties on the tiles under the blocks. Called by this mechanic alone, not by the board.
    void OnDirtyBoard();

private:
    const TilePropertiesData *FindData(NameId name) const;
    void InitTileModifiers();
    void UnBlockTiles();

    Blocks found;
};

}
