/*
 * Creates the blocks that spawner tiles produce and announces them to goals and view.
 * TrySpawnBlock obtains a block from CreateSpawnedBlock, lets a mechanic replace it, places it on
 * the board and queues its CreateBlock command. Block and command are remembered together in
 * spawnedBlocks, which is pruned against the board before it is handed out.
 */
#include "MatchGame/Simulator/Simulator.h"

#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Commands/BlockCommands.h"

// How new blocks are created.
namespace MatchGame {

BlockModel *Simulator::TrySpawnBlock(TileModel &tile, int distance, int depth, int offset,
                                     const Norvex::AnimatorViewParameter *animation, Queue &queue) {
    BlockModel *block = CreateSpawnedBlock(tile, distance);
    if (!block)
        return nullptr;
    // Runs before the block is placed, so that only the final block reaches the board, the goals
    // and the queue. A null replacement keeps the original.
    if (spawnReplaceMechanic && spawnReplaceMechanic->isEnabled) {
        if (BlockModel *replacement = spawnReplaceMechanic->TryReplaceSpawnBlock(*block, queue))
            block = replacement;
    }
    board->SetBlockModel(Vector3Int(tile.gridKey, depth), block);
    // The negated offset moves the start against the spawner direction: direction (0, -1) with
    // offset 2 gives (0, 2).
    CreateBlock *command =
        ShowCreatedBlock(*block, queue, InSeries,
                         {.offset = Directions::GetVector(tile.spawnerDirection) * -offset, .animTrigger = animation});
    spawnedBlocks.push_back({block, command});
    return block;
}

// The first source that yields a block wins: the override mechanic, then the harvesters of this
// cell, then the tile's factory. Without a factory for the tile, the others aren't tried either.
// Once the game is over or the goals are complete, only the color factory is used.
BlockModel *Simulator::CreateSpawnedBlock(TileModel &tile, int distance) {
    if (GetBoolData(DataKey::GameOver) || (blockGoalSet && blockGoalSet->IsComplete())) {
        ResetWeightsAfterGame();
        BlockModelFactory *factory = board->ColorFactory();
        return factory ? factory->Create() : nullptr;
    }
    BlockModelFactory *factory =
        board->GetBlockModelFactory(tile.spawnerFactory, {FactoryOwner::Kind::Tile, tile.GridHashKey()});
    if (!factory)
        return nullptr;
    if (spawnOverrideMechanic && spawnOverrideMechanic->isEnabled && factory->AllowBlockInjection()) {
        if (BlockModel *block = spawnOverrideMechanic->TrySpawnBlock(tile, distance))
            return block;
    }
    for (HarvestedBlockModelFactory &harvester : tileFactoryOverrides) {
        if (harvester.GridKey() != tile.gridKey)
            continue;
        if (BlockModel *block = harvester.Create())
            return block;
    }
    return factory->Create();
}

// Takes effect once, guarded by gameEndWeightsReset. If the color factory is of another type, the
// flag stays unset and a later spawn tries again.
void Simulator::ResetWeightsAfterGame() {
    auto *colors = dynamic_cast<RandomBlockModelFactory *>(board->ColorFactory());
    if (gameEndWeightsReset || !colors)
        return;
    gameEndWeightsReset = true;
    colors->ResetWeights();
}

CreateBlock *Simulator::ShowCreatedBlock(BlockModel &block, Queue &queue, bool parallel,
                                         const CreateBlockOptions &options) {
    // Goals also count blocks that aren't displayed.
    if (blockGoalSet)
        blockGoalSet->CollectCreate(block, options.delay, queue);
    return queue.Enqueue<CreateBlock>(parallel, block, options.offset, options.animTrigger, options.delay,
                                      options.waitForAnimComplete, options.ignoreForStats, options.fromMatch);
}

// Drops entries whose block is no longer the one found at its own cell. HasKey is asked first, so
// the board is read only at cells it has.
void Simulator::PruneSpawnedBlocks() {
    std::erase_if(spawnedBlocks, [&](const SpawnedBlock &spawned) {
        const BlockModel *onCell =
            board->HasKey(spawned.block->cubeKey) ? board->GetBlockModel(spawned.block->cubeKey, true) : nullptr;
        return !onCell || onCell->key != spawned.block->key;
    });
}

// Returns a reference to the member itself, so a later spawn or prune changes what the caller
// sees.
const std::vector<Simulator::SpawnedBlock> &Simulator::GetSpawnedBlocks() {
    PruneSpawnedBlocks();
    return spawnedBlocks;
}

BlockData Simulator::ConvertToBlockData(const BlockModel &block) const {
    BlockData data = board->Store(block);
    // Sets the indices to 0, since they are used only if a variant has no definition. Here each has one.
    for (BlockVariantData &variant : data.variants)
        variant.variantIndex = 0;
    for (ModifierData &modifier : data.modifiers)
        modifier.variantIndex = 0;
    return data;
}

}
