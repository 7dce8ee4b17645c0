/*
 * Works out from the blocks on the board which sides of the tiles are blocked. Finalize clears the
 * transient properties of all tiles first, then adds the sides that directional blockers display,
 * and then the fixed side of each configured blocker. Both loops only set sides, so several
 * blockers on one tile add up.
 */
#include "MatchGame/Mechanics/Turn/FinalizeTiles.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void FinalizeTiles::Finalize(Queue &queue) {
    for (TileModel &tile : Board().Tiles())
        tile.ResetTransientProperties();
    for (const Ref<BlockDefinition> &blocker : settings.directionalBlockers) {
        for (const BlockModel *block : Board().GetBlocksWithName(IdOf(blocker))) {
            const Variant *variant = block->TryGetPrimaryVariant();
            for (int side = 0; variant && side < 4; side++) {
                // Sides count from 0 but the direction keys used here from 1: side 0 sets key 1,
                // and side 3 sets key 4.
                if (variant->ShouldDisplay(side))
                    Board().GetTileModel(*block).SetBlockedByDirection(static_cast<Directions::Key>(side + 1), true);
            }
        }
    }
    for (const FinalizeTilesSettings::BlockByDirection &blocker : settings.blockers) {
        for (const BlockModel *block : Board().GetBlocksWithName(IdOf(blocker.block)))
            Board().GetTileModel(*block).SetBlockedByDirection(blocker.direction, true);
    }
}

void FinalizeTilesSettings::BlockByDirection::Describe(TypeDescription<BlockByDirection> type) {
    type.Fields<&BlockByDirection::block, &BlockByDirection::direction>();
}

void FinalizeTilesSettings::Describe(TypeDescription<FinalizeTilesSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&FinalizeTilesSettings::directionalBlockers, &FinalizeTilesSettings::blockers>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<FinalizeTiles>, "MatchGame.FinalizeTilesDefinition")

}
