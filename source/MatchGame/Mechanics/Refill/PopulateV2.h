#pragma once

#include "MatchGame/Mechanics/Refill/PathFinderV2.h"
#include "MatchGame/Mechanics/Refill/Refill.h"

namespace MatchGame {

class DropBlock;

// Gravity and refill on a time line, in place of Populate where the configuration says so. No two blocks are on one
// tile at the same step, and each makes its whole way in one fall.
//
// It looks for the spawners when it is finalised, so it belongs to the board's start as well as to its turn.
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
        // In the refill that is running.
        uint32_t spawned = 0;
    };

    bool Fill(Queue &queue) override;
    bool Spawn(Queue &queue);
    bool DoSpawn(Spawner &spawner, Queue &queue);
    // Lets the block queue up behind those that its spawner has fed before.
    void WaitInSpawner(Path &path, const Vector2Int &behind, uint32_t place) const;
    bool Merge();
    bool Fall(BlockModel &block);
    // Blocks that chase a gap round a ring take every step on its tiles, and would keep out for good what could fill
    // it.
    void LetInWhatHasWaited();
    bool DiagonalMerge();
    // The first one after its route so far.
    uint32_t NextStepOf(const BlockModel &block) const;

    void DropAtOnce(const Route &route, Queue &queue);
    void DropTileByTile(const Route &route, Queue &queue);
    DropBlock *Drop(const BlockModel &block, const Path &path, Queue &queue) const;

    PathFinderV2 pathFinderV2;
    // The lowest row first.
    std::vector<Spawner> spawners;
    Path singleStep;
};

}
