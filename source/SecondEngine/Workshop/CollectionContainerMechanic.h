#pragma once

#include "SecondEngine/Core/BlockFactory.h"
#include "SecondEngine/Core/ISimulatorState.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

#include <array>
#include <memory>

namespace PuzzleGame {

class SpawnMechanic;

// Containers are blocks that hold up to three others. The player can drag those from one container to another. Three of
// one colour are collected together with their container.
class CollectionContainerMechanic final : public Mechanic, public IInitialSetup {
public:
    // The slots of one container, and the blocks in them. The functions for locking do nothing.
    class ContainerSimulatorState final : public Target, public ISimulatorState {
    public:
        static constexpr std::array<Vector3Int, 3> Cells{{{0, 0, 4}, {1, 0, 4}, {2, 0, 4}}};

        bool CanReserve(const Vector3Int &cell) const override { return TileExists(cell) && !GetBlock(cell); }
        bool TileExists(const Vector3Int &cell) const override;
        // Puts the block into the slot at its cell. Does nothing if that is no free slot.
        void AddBlock(const Block &block) override;
        void RemoveBlock(const Block &block) override;
        Block GetBlock(const Vector3Int &cell) const override;

        bool IsLocked(const Vector3Int &) const override { return false; }
        bool TryLock(const Vector3Int &, Locker) override { return true; }
        void Unlock(const Vector3Int &, Locker) override {}
        bool IsLocked(const Block &) const override { return false; }
        bool TryLock(const Block &, Locker) override { return true; }
        void Unlock(const Block &, Locker) override {}

        const std::vector<Block> &Blocks() const { return blocks; }
        bool HasSpace() const { return blocks.size() < Cells.size(); }
        std::vector<Vector3Int> GetNonOccupiedCellList() const;

    private:
        std::vector<Block> blocks;
    };

    // The factory of the blocks in new containers of one kind.
    struct ContentFactory {
        Ref<BlockDefinition> container;
        BlockFactory factory;

        static void Describe(TypeDescription<ContentFactory> type);
    };

    // The first event is raised when a container has got its slots, and the second one when it was collected. The third
    // one is raised for each block that a container holds at the start.
    OrderedEvent<Block> OnSimulatorStateCreated, OnContainerBlockRemove;
    OrderedEvent<Block, Block> onExistingBlockFinalize;

    void InitialSetup() override;
    void TryCreateContainerSimulatorState(const Block &block);
    void RandomlyAddCollectBlock(const Block &block);
    void BoardFinalSetup();

    std::vector<ContentFactory> &ContainerBlockFactoryDict() { return containerBlockFactoryDict; }
    // Null for a block that is no container.
    ContainerSimulatorState *GetSimulatorState(const Block &block) const;
    bool IfContainerHasSpace(const Block &container) const;
    void AddBlockTo(const Block &parentBlock, const Block &block) { Require(parentBlock).AddBlock(block); }
    void TransferContentBlockTo(const Block &from, const Block &to, const Block &content, const Vector3Int &preferCell);
    void RemoveCollectFrom(const Block &container, const Block &collect);
    // Puts the block into the free slot that is nearest to the cell.
    void AddCollectTo(const Block &container, const Block &collect, const Vector3Int &preferCell);
    // Collects the container if it is full of one colour.
    void ExecuteCollect(const Block &container);

    static void Describe(TypeDescription<CollectionContainerMechanic> type);

private:
    struct Container {
        Block block;
        std::unique_ptr<ContainerSimulatorState> state;
    };

    ContainerSimulatorState &Require(const Block &container) const;

    Ref<SpawnMechanic> spawnMechanic;
    Ref<BlockDefinition> containerBlockDefinition;
    Ref<Trait> colorTrait, hitPointsTrait;
    // The message that is sent to a container's view when the container was collected.
    Ref<Trait> containerBlockRemoveContainerBlockControllerRaiseParameter;
    // How many blocks a container begins with.
    int32_t minSpawnContent = 1;
    int32_t maxSpawnContent = 2;
    std::vector<ContentFactory> containerBlockFactoryDict;

    std::vector<Container> containers;
    bool areFactoriesReady = false;
};

// Breaks collectible blocks that have come to rest on a collector.
class CollectorMechanic final : public Mechanic, public IFinalSetup, public ITicker {
public:
    OrderedEvent<Vector3Int> breakCollectible;

    void FinalSetup() override;
    void Tick(const PuzzleGame::Tick &tick) override;

    static void Describe(TypeDescription<CollectorMechanic> type);

private:
    Ref<BlockDefinition> collector;
    Ref<Trait> collectible, breakable;
    // The trait whose default value is the z coordinate of the collectible blocks' cells.
    Ref<Trait> depth;
    std::vector<Vector3Int> collectorCells;
};

}
