#pragma once

#include "MatchGame/Levels/AbstractsConfig.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

// Lists the blocks of which a level must always have some, and where new ones may come from.
class SpawnOnCollectConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    struct SpawnOnCollectData {
        BlockData block;
        // How many of these blocks there must always be. Below 1: as many as the level starts with, but at least one.
        int32_t ensureCount = 0;
        static void Describe(TypeDescription<SpawnOnCollectData> type);
    };

    // The spawners from which the blocks may come; all if this is empty.
    std::vector<Ref<BlockModelFactoryDefinition>> injectableFactories;
    std::vector<SpawnOnCollectData> spawnData;
    static void Describe(TypeDescription<SpawnOnCollectConfigDefinition> type);
};

struct SpawnOnCollectState {
    struct InstanceData {
        const SpawnOnCollectConfigDefinition::SpawnOnCollectData *data = nullptr;
        // How many blocks are missing on the board.
        int32_t numToSpawn = 0;
        // The number of blocks to keep on the board; -1 until Sync sets it.
        int32_t ensureCount = -1;

        // Counts the blocks on the board. activeBlocks is only a buffer.
        void Sync(const BoardModel &board, Blocks &activeBlocks);
    };

    const SpawnOnCollectConfigDefinition *config = nullptr;
    std::vector<InstanceData> instances;
};

// Replaces collected blocks at each refill. The board's spawnOverrideMechanicDefinition and finalizeMechanicDefinition
// must both contain it.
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
