/*
 * Spawns special blocks in place of the usual ones after a cascades generator has triggered.
 * Initialize prepares a factory for each listed spawn, Apply takes over the triggered list, and
 * TrySpawnBlock hands out its entries one by one. The generator must act before Apply, which reads
 * its JustCascaded flag.
 */
#include "MatchGame/Mechanics/Difficulty/Cascades/CascadesBlockInjector.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void AbstractCascadesBlockInjector::Initialize() {
    const bool isRested = cooldown.CountDown(*simulator);
    const AbstractCascadesGenerator *generator = Generator();
    isEnabled = isRested && generator && generator->isEnabled && generator->SpawnBlockCooldown().has_value() &&
                !generator->UsingDTS();
    if (!isEnabled)
        return;

    const std::vector<int32_t> &colorIndices = Board().GetRandomColorIndexList(false, false);
    // The keys are addresses, so CascadedSpawns has to return the very entries that AllSpawns
    // listed, not copies of them.
    auto factories = std::make_shared<std::map<const SpawnData *, InjectedBlocks>>();
    for (const AbstractCascadesGenerator::Spawns &spawns : generator->AllSpawns()) {
        for (const SpawnData &spawn : spawns.spawnBlocks)
            (*factories)[&spawn].AddBlockWeight(Board(), colorIndices, spawn,
                                                RandomBlockModelFactory::BlockWeight::DEFAULT_WEIGHT);
    }
    state.factories = std::move(factories);
}

bool AbstractCascadesBlockInjector::Apply(Queue &) {
    if (state.factories && Generator()->JustCascaded()) {
        state.current = Generator()->CascadedSpawns();
        state.remainingSpawnBlocks = state.current.maxSpawnBlocks;
    }
    return false;
}

BlockModel *AbstractCascadesBlockInjector::TrySpawnBlock(TileModel &tile, int) {
    const std::span<const SpawnData> spawnBlocks = state.current.spawnBlocks;
    if (!isEnabled || tile.disableGlobalInjection || spawnBlocks.empty() || state.remainingSpawnBlocks <= 0)
        return nullptr;
    cooldown.Start(*simulator, *Generator()->SpawnBlockCooldown());
    if (std::ssize(spawnBlocks) < state.remainingSpawnBlocks)
        return nullptr;
    // With maxSpawnBlocks at 3, the remaining count goes 3, 2, 1 and picks the entries 0, 1, 2.
    // The size check above keeps this index inside the list.
    const SpawnData &next = spawnBlocks[state.current.maxSpawnBlocks - state.remainingSpawnBlocks--];
    return state.factories->at(&next).Create(Board());
}

DESCRIBED_TYPE(MechanicDefinitionOf<CascadesBlockInjector>, "MatchGame.CascadesBlockInjectorDefinition")
DESCRIBED_TYPE(MechanicDefinitionOf<CascadesBlockInjectorV2>, "MatchGame.CascadesBlockInjectorV2Definition")

}
