#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Falling/BlockMover.h"
#include "SecondEngine/Falling/LinkedCells.h"

#include <deque>
#include <optional>

namespace PuzzleGame {

class PassThroughMechanic;
class SpawnMechanic;

// Gravity. Blocks fall along the links between cells (LinkedCells), and slide aside only into a column that gets
// nothing from above. Each empty cell wakes the block that could fall into it. The mover carries the block to the next
// cell, where this rule decides whether it falls on or lands.
//
// List this rule first: the other rules must not see blocks that are about to fall on.
class SettleMechanic final : public Mechanic, public IInitialSetup, public IFinalSetup, public ITicker {
public:
    void InitialSetup() override;
    void FinalSetup() override;
    void Tick(const PuzzleGame::Tick &tick) override;

    PuzzleGame::LinkedCells &LinkedCells() { return linkedCells; }
    const PuzzleGame::LinkedCells &LinkedCells() const { return linkedCells; }

    // TrySettle wakes the block, and TrySettleTo the block that could fill the cell. A woken block starts to fall in
    // the next tick, if it can.
    void TrySettle(const Block &block);
    void TrySettleTo(const Vector3Int &cell);
    // Called for cells that are added to the board or removed from it.
    void AddDefaultLinks(const Vector3Int &cell);
    void ClearAllLinks(const Vector3Int &cell);

    // Whether the cell is on the board, and neither locked nor claimed.
    bool IsAvailable(const Vector3Int &cell) const;
    // Whether a spawner fills the column of the cell from above.
    bool HasPathToSpawner(const Vector3Int &cell) const;

    static void Describe(TypeDescription<SettleMechanic> type);

private:
    // For speed, the functions below take a cell's number instead of its position.
    using Tween = BlockMover::Tween;
    enum class Way : uint8_t { None, Straight, Aside };

    Way TryGetDestination(int32_t cell, int32_t &destination) const;
    // What could fall into a cell. This holds until the board changes.
    struct Above {
        // The number of the scan that has found these values.
        uint32_t scan = 0;
        bool isFilledBySpawner = false;
        // `straight` is the cell of the block that would fall straight into this cell, and `aside` that of the block
        // that would slide there otherwise. -1 stands for no block.
        int32_t straight = -1, aside = -1;
    };
    const Above &LookAbove(int32_t cell);
    void WakeFor(int32_t cell);
    void WakeForAllCells();
    bool IsReadyToFall(int32_t cell) const;
    bool HasSpawner(int32_t cell) const;
    bool HasPathToSpawner(int32_t cell) const;
    bool AnyPassThrough(int32_t cell) const;
    bool HasFreeSpaceFrom(int32_t cell) const;

    void OnTweenEnded(Tween &tween);
    void ProcessTween(Tween &tween);
    // If a block has arrived on the cell, sends it on or lets it land. Only then is it known whether another block can
    // enter the cell.
    void ProcessTweenAt(int32_t cell);
    void ResumeTween(Tween &tween, int32_t destination);
    void TryStartBlock(const Block &block);
    void Land(Tween &tween);

    Tween &TakeTween();
    void GiveBack(Tween &tween);

    Ref<PassThroughMechanic> passThroughMechanic;
    Ref<SpawnMechanic> spawnMechanic;
    // The message to a block's view when it comes to rest.
    Ref<Trait> landed;
    // Only blocks with this trait fall.
    Ref<Trait> movable;
    PuzzleGame::LinkedCells linkedCells;
    // How fast blocks fall.
    Tween falling;

    Queue<Block> blocksToSettle;
    // The block numbers of blocksToSettle, by which no block is added twice.
    SlotList wokenBlocks;
    // What could fall into each cell, by cell number. Kept, since many empty cells lie below the same block.
    std::vector<Above> above;
    uint32_t lastScan = 0;
    // All that the last scan of the cells depended on. While this stays the same, a new scan would have the same
    // result.
    struct Seen {
        uint32_t boardChanges, linkChanges, traitChanges;
        bool canSpawn;
        bool operator==(const Seen &) const = default;
    };
    std::optional<Seen> lastSeen;
    std::vector<Block> lastWoken;
    // The numbers of the cells on which blocks have arrived. completedTweens[number] is the tween that brought the
    // block.
    SlotList arrivals;
    std::vector<Tween *> completedTweens;
    SlotList processed;
    std::deque<Tween> tweens;
    std::vector<Tween *> freeTweens;
};

}
