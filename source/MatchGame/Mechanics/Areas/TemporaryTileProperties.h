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
    // Of two entries for one kind the later counts.
    std::vector<TilePropertiesData> tileModifiers;
    static void Describe(TypeDescription<TemporaryTilePropertiesSettings> type);
};

struct TemporaryTilePropertiesState {
    // Where each of them stood when it was stamped last.
    std::vector<TileStamp> activeTileModifyingBlocks;
};

// Blocks that move, and give the tiles under them other properties. These are lifted for each refill, and laid again
// at each step and at the end of the turn.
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
    // Stamps anew where the blocks are now. The board doesn't call this by itself.
    void OnDirtyBoard();

private:
    const TilePropertiesData *FindData(NameId name) const;
    void InitTileModifiers();
    void UnBlockTiles();

    Blocks found;
};

}
