#pragma once

#include "MatchGame/Levels/AbstractsConfig.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

// The blocks of which a level always has some.
class SpawnOnCollectConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    struct SpawnOnCollectData {
        BlockData block;
        // Below 1: as many as the level starts with, but at least one.
        int32_t ensureCount = 0;
        static void Describe(TypeDescription<SpawnOnCollectData> type);
    };

    // The spawners from which they may come; all where this is empty.
    std::vector<Ref<BlockModelFactoryDefinition>> injectableFactories;
    std::vector<SpawnOnCollectData> spawnData;
    static void Describe(TypeDescription<SpawnOnCollectConfigDefinition> type);
};

struct SpawnOnCollectState {
    struct InstanceData {
        const SpawnOnCollectConfigDefinition::SpawnOnCollectData *data = nullptr;
        // What the board is owed.
        int32_t numToSpawn = 0;
        // Settled at the first count.
        int32_t ensureCount = -1;

        // The list is room to count in.
        void Sync(const BoardModel &board, Blocks &activeBlocks);
    };

    const SpawnOnCollectConfigDefinition *config = nullptr;
    std::vector<InstanceData> instances;
};

// Makes up for collected blocks: each refill brings in what is missing of them. It belongs among the spawn overrides,
// and where the level starts.
class SpawnOnCollect final : public MechanicOf<MechanicSettings, SpawnOnCollectState>,
                             public Mechanic::IPopulateObserver {
public:
    using InstanceData = SpawnOnCollectState::InstanceData;
    using MechanicOf::MechanicOf;

    void Initialize() override;
    void Finalize(Queue &queue) override { OnPopulate(queue); }
    bool Apply(Queue &) override { return false; }
    BlockModel *TrySpawnBlock(TileModel &tile, int distance) override;
    void OnPopulate(Queue &queue) override;

private:
    bool IsInjectable(const TileModel &tile) const;

    Blocks activeBlocks;
};

}
