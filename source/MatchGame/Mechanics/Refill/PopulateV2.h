#pragma once

#include "MatchGame/Mechanics/Refill/PathFinderV2.h"
#include "MatchGame/Mechanics/Refill/Refill.h"

namespace MatchGame {

class DropBlock;

// Gravity and refill on a time line, in place of Populate if the configuration says so. No two blocks are on one tile
// at the same step, and each makes its whole way in one fall.
//
// The board must have it in finalizeMechanicDefinition as well as in its mechanics, since Finalize looks for the
// spawners.
class PopulateV2 final : public Refill {
public:
    explicit PopulateV2(const Settings &settings)
        : Refill(settings, pathFinderV2),
          pathFinderV2(Depth(), settings.portalInletDefinitions, settings.portalOutletDefinitions) {}

    void Initialize() override;
    void Finalize(Queue &queue) override;
    void CopyState(const Mechanic &source) override;

private:
    struct Spawner {
        Vector2Int gridKey;
        // How many blocks the running refill has spawned.
        uint32_t spawned = 0;
    };

    bool Fill(Queue &queue) override;
    bool Spawn(Queue &queue);
    bool DoSpawn(Spawner &spawner, Queue &queue);
    // Lets the block queue up behind those that its spawner has fed before.
    void WaitInSpawner(Path &path, const Vector2Int &behind, uint32_t place) const;
    bool Merge();
    bool Fall(BlockModel &block);
    // Lets the blocks that haven't moved yet fall, even through tiles that the others pass at the same step. Otherwise
    // they could wait for ever for a block that falls in a circle, as through portals.
    void LetInWhatHasWaited();
    bool DiagonalMerge();
    // Returns the step at which the block can go on: the first one after its route so far.
    uint32_t NextStepOf(const BlockModel &block) const;

    void DropAtOnce(const Route &route, Queue &queue);
    void DropTileByTile(const Route &route, Queue &queue);
    DropBlock *Drop(const BlockModel &block, const Path &path, Queue &queue) const;

    PathFinderV2 pathFinderV2;
    // Sorted by row, the lowest first.
    std::vector<Spawner> spawners;
    Path singleStep;
};

}
