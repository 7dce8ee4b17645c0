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

// Puts new blocks on the board. A spawner makes one when its column has room, on a cell above its own, from where
// gravity takes over. Nothing appears by itself: each request comes from a cell that became free. It also places the
// specials that matches make, as soon as their cell is free, and what others have prepared.
class SpawnMechanic final : public Mechanic, public IInitialSetup, public ITicker {
public:
    // The block is there, and still locked.
    OrderedEvent<Block> onSpawn;
    // It is free.
    OrderedEvent<Block> onSpawned;
    // A container and what was put into it.
    OrderedEvent<Block, Block> onChildSpawn;

    // Off, and no request is heard. What matches make still comes.
    bool SpawnersEnabled = true;
    // For specials and prepared blocks; a factory has its own.
    TraitSet DefaultBoardTraits;

    void InitialSetup() override;
    void Tick(const PuzzleGame::Tick &tick) override;

    // New blocks appear so far from the spawner; without an offset, where the board says.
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
    // Whether new blocks appear here for the spawner, and its column has room for this one.
    bool IsSpawnerOrigin(const Vector3Int &origin, Vector3Int &spawner) const;
    bool AnySpawner(const Vector3Int &origin) const { return SpawnerOf(origin) != nullptr; }
    // Somebody waits for the cell.
    bool IsDeferred(const Vector3Int &cell) const;

    // Whether a block was placed for the cell that became free.
    bool TrySpawn(const Vector3Int &cell);
    bool TrySpawnAt(const Vector3Int &cell, const Block &block);
    // On its own cell, or as soon as that is free.
    void Spawn(const Block &block);
    void OnBlocksMatched(const Match &match);
    // The next spawner that makes a block takes this one.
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
    // Its links lead up to the spawners.
    Ref<SettleMechanic> settleMechanic;
    // Whether it places what matches make.
    bool createBreakers = false;
    // Asks every spawner in each tick, and reports what was missed.
    bool debugTick = false;
    Ref<Trait> color;
    // A special with it takes the colour of the block that made the match.
    Ref<Trait> inheritsColor;
    // The messages to a new block's view. One that has the second trait gets that instead.
    Ref<Trait> spawnTrait, morphIn;
    Vector3Int defaultOrigin{0, 1, 0};

    // By the numbers of their cells, and those cells by the numbers of where their blocks appear.
    SlotList spawnerCells, origins;
    std::vector<Spawner> spawners;
    std::vector<int32_t> spawnersByOrigin;
    // Their cells are free, but something still leaves the place above.
    SlotList lateSpawners;
    std::vector<int32_t> validColorIndices;
    // They wait for their cells.
    Queue<Block> deferredBlocks;
    Queue<Block> queuedHelpBlocks;
};

}
