/*
 * Keeps up a set number of configured blocks by counting them on the board and handing out the
 * missing ones when a tile asks for a block. Initialize makes an instance for each usable config
 * entry, OnPopulate recounts them, and TrySpawnBlock then works off numToSpawn. Blocks that vanish
 * after a recount are made up for only after the next one.
 */
#include "MatchGame/Mechanics/Spawners/SpawnOnCollect.h"

#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void SpawnOnCollectState::InstanceData::Sync(const BoardModel &board, Blocks &activeBlocks) {
    activeBlocks.clear();
    board.GetBlocksWithName(IdOf(data->block.blockDefinition), activeBlocks);
    // Set once, at the first Sync, so that later losses count as missing instead of lowering the
    // target. With a configured 0, four blocks of the definition give 4, and none give 1.
    if (ensureCount == -1)
        ensureCount = data->ensureCount >= 1 ? data->ensureCount : std::max<int32_t>(1, std::ssize(activeBlocks));
    std::erase_if(activeBlocks, [&](const BlockModel *block) { return !data->block.Matches(board, *block); });
    // A surplus counts as nothing missing: a target of 3 gives 2 with one matching block, and 0
    // with five.
    numToSpawn = std::max<int32_t>(0, ensureCount - std::ssize(activeBlocks));
}

void SpawnOnCollect::Initialize() {
    state.config = Board().TryGetDefinitionOfType<SpawnOnCollectConfigDefinition>();
    if (state.config) {
        for (const SpawnOnCollectConfigDefinition::SpawnOnCollectData &data : state.config->spawnData) {
            // The instance keeps a pointer into the config's spawnData, so that list must not
            // change while the instances are in use.
            if (data.block.enabled && data.block.blockDefinition && !data.block.variants.empty())
                state.instances.push_back({.data = &data});
        }
    }
    isEnabled = !state.instances.empty();
}

void SpawnOnCollect::OnPopulate(Queue &) {
    if (!isEnabled)
        return;
    for (InstanceData &instance : state.instances)
        instance.Sync(Board(), activeBlocks);
}

BlockModel *SpawnOnCollect::TrySpawnBlock(TileModel &tile, int) {
    if (!isEnabled)
        return nullptr;
    for (InstanceData &instance : state.instances) {
        const BlockData &data = instance.data->block;
        // An entry that can't spawn here lets the next one try, so earlier entries in the config
        // go first.
        if (instance.numToSpawn < 1 || Board().spawningState.IsBlockDisabled(data) || !IsInjectable(tile))
            continue;
        // Counted down at once, because there is no recount between the tiles of one refill.
        instance.numToSpawn--;
        return &BlockModelFactory::CreateBlock(data, Board(), Board().random);
    }
    return nullptr;
}

bool SpawnOnCollect::IsInjectable(const TileModel &tile) const {
    const auto &factories = state.config->injectableFactories;
    return factories.empty() ||
           std::ranges::any_of(factories, [&](const auto &factory) { return factory.Get() == tile.spawnerFactory; });
}

void SpawnOnCollectConfigDefinition::SpawnOnCollectData::Describe(TypeDescription<SpawnOnCollectData> type) {
    type.Fields<&SpawnOnCollectData::block, &SpawnOnCollectData::ensureCount>();
}

void SpawnOnCollectConfigDefinition::Describe(TypeDescription<SpawnOnCollectConfigDefinition> type) {
    type.Base<AbstractMechanicsConfigDefinition>()
        .Fields<&SpawnOnCollectConfigDefinition::injectableFactories, &SpawnOnCollectConfigDefinition::spawnData>();
}
DESCRIBED_TYPE(SpawnOnCollectConfigDefinition, "MatchGame.SpawnOnCollectConfigDefinition")
DESCRIBED_TYPE(MechanicDefinitionOf<SpawnOnCollect>, "MatchGame.SpawnOnCollectDefinition")

}
