#pragma once

#include "SecondEngine/Core/BlockFactory.h"
#include "SecondEngine/Core/ISimulatorState.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/Queue.h"
#include "SecondEngine/Events/OrderedEvent.h"
#include "SecondEngine/Matching/Match.h"

#include <memory>
#include <vector>

namespace PuzzleGame {

class PassThroughMechanic;
class SettleMechanic;

// Puts new blocks on the board: those of spawners, specials from matches, and blocks that other rules have prepared. A
// spawner makes a block only when TrySpawn is called for a cell that became free, and its column has room. The block
// appears above the spawner's cell and falls from there.
class SpawnMechanic final : public Mechanic, public IInitialSetup, public ITicker {
public:
    // Raised when the new block is on the board, but still locked.
    OrderedEvent<Block> onSpawn;
    // Raised when the new block is unlocked.
    OrderedEvent<Block> onSpawned;
    // Raised with a container and the block that was put into it.
    OrderedEvent<Block, Block> onChildSpawn;

    // If false, spawners create no blocks. Specials from matches still appear.
    bool SpawnersEnabled = true;
    // The traits that specials and prepared blocks get. Blocks from factories get those of their factory.
    TraitSet DefaultBoardTraits;

    void InitialSetup() override;
    void Tick(const PuzzleGame::Tick &tick) override;

    // Adds a spawner. Its blocks appear at this offset from its cell; zero means defaultOrigin.
    void Add(const Vector3Int &cell, const std::shared_ptr<BlockFactory> &factory, const Vector3Int &offset);
    void Remove(const Vector3Int &cell);
    void AddFactoryColors(BlockFactory &factory);
    // The colours that can appear, in the order of their factories.
    const std::vector<int32_t> &SpawnableColors() const { return validColorIndices; }

    struct Spawner {
        Vector3Int cell;
        Vector3Int offset;
        std::shared_ptr<BlockFactory> factory;
    };
    SlotView<Spawner> Spawners() const { return {spawnerCells, spawners}; }

    bool HasSpawner(const Vector3Int &cell) const;
    // Whether the blocks of a spawner appear on this cell, and its column has room for one.
    bool IsSpawnerOrigin(const Vector3Int &origin, Vector3Int &spawner) const;
    bool AnySpawner(const Vector3Int &origin) const { return SpawnerOf(origin) != nullptr; }
    // Whether a new block waits until the cell is free.
    bool IsDeferred(const Vector3Int &cell) const;

    // Tries to place a block for the cell that became free. Returns whether it did.
    bool TrySpawn(const Vector3Int &cell);
    bool TrySpawnAt(const Vector3Int &cell, const Block &block);
    // Puts the block on block.Cell(). If that cell isn't free, the block waits for it.
    void Spawn(const Block &block);
    void OnBlocksMatched(const Match &match);
    // Prepares a block, which the next spawner uses instead of a block of its own.
    void QueueHelpBlock(const Ref<BlockDefinition> &blockDefinition, const TraitSet &customTraits);
    bool TryContentSpawnAt(const Vector3Int &cell, const Block &spawnedBlock, ISimulatorState &simulatorState,
                           const Block &parentBlock);

    static void Describe(TypeDescription<SpawnMechanic> type);

private:
    bool TrySpawnFor(Vector3Int cell);
    bool TrySpawnDeferred(const Vector3Int &cell);
    const Spawner *SpawnerAt(const Vector3Int &cell) const;
    const Spawner *SpawnerOf(const Vector3Int &origin) const;

    Ref<PassThroughMechanic> passThroughMechanic;
    // The rule whose LinkedCells lead from a free cell up to the spawner that fills it.
    Ref<SettleMechanic> settleMechanic;
    // Whether this rule places the specials that matches make.
    bool createBreakers = false;
    // Whether to check in each tick that no spawner was forgotten: one that can still spawn a block is reported as an
    // error.
    bool debugTick = false;
    Ref<Trait> color;
    // A special with this trait takes the colour of the block that made the match.
    Ref<Trait> inheritsColor;
    // The trait that is sent to a new block's view: morphIn if the block has it, otherwise spawnTrait.
    Ref<Trait> spawnTrait, morphIn;
    Vector3Int defaultOrigin{0, 1, 0};

    // The numbers of the cells with spawners, and of those where their blocks appear. A cell's number is also its index
    // in `spawners` or `spawnersByOrigin`.
    SlotList spawnerCells, origins;
    std::vector<Spawner> spawners;
    std::vector<int32_t> spawnersByOrigin;
    // Spawners that wait until the place for their next block is free.
    SlotList lateSpawners;
    std::vector<int32_t> validColorIndices;
    // Blocks that wait until their cells are free.
    Queue<Block> deferredBlocks;
    Queue<Block> queuedHelpBlocks;
};

}
