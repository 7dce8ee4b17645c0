#pragma once

#include "MatchGame/Mechanics/Refill/Refill.h"

namespace MatchGame {

struct PopulateSettings : RefillSettings {
    // Milliseconds between the starts of the blocks from one spawner. With 0 they all start together, lined up behind
    // the spawner.
    uint32_t delayPerSpawn = 150;
    // Whether the spawners take turns, with a block each. Otherwise one is done before the next begins.
    bool spawnBreadthFirst = false;
    Ref<Norvex::AnimatorViewParameter> animSpawnDropStart;
    Ref<Norvex::AnimatorViewParameter> animSpawnDropComplete;
    static void Describe(TypeDescription<PopulateSettings> type);
};

// Gravity and refill: blocks fall into empty cells, and spawners feed new ones, until nothing can move any more. Blocks
// slide off sideways only when nothing falls straight and nothing is fed.
class Populate final : public Refill {
public:
    using Settings = PopulateSettings;
    explicit Populate(const Settings &settings)
        : Refill(settings, pathFinder), settings(settings),
          pathFinder(Depth(), settings.portalInletDefinitions, settings.portalOutletDefinitions) {}

    void Initialize() override;

private:
    using Pass = PathFinder::Pass;
    struct Spawner {
        TileModel *tile;
        uint32_t spawned;
        bool isDisabled;
    };

    bool Fill(Queue &queue) override;
    bool Sweep(Queue &queue);
    void MarkAroundSpots();
    void MarkAround(const Vector2Int &gridKey);
    bool MergeStraight(Queue &queue);
    bool MergeDiagonal(Queue &queue);
    bool TryMove(const TileModel &tile, Pass pass, uint32_t position);
    bool DropMovedBlocks(Queue &queue);
    bool Spawn(Pass pass, Queue &queue);
    bool SpawnFrom(Spawner &spawner, Pass pass, Queue &queue);

    const Settings &settings;
    PathFinder pathFinder;
    // Whether each tile has an empty spot beside it. Blocks on other tiles can't slide.
    std::vector<uint8_t> isNearSpot;
    std::vector<Spawner> spawners;
};

}
