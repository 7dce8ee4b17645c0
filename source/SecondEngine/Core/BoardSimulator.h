#pragma once

#include "SecondEngine/Core/ISimulatorState.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/Scheduler.h"
#include "SecondEngine/Events/OrderedEvent.h"
#include "SecondEngine/Falling/BigBlockFilter.h"
#include "SecondEngine/Falling/BlockMover.h"

#include "Engine/Utilities/Randomizer.h"

#include <span>
#include <vector>

namespace PuzzleGame {

class TargetRule;

// Hits a cell. Implemented by the break mechanic.
class ICellBreaker {
public:
    virtual ~ICellBreaker() = default;
    virtual void TryBreakAt(const Vector3Int &cell) = 0;
};

// Finds good cells to hit. Implemented by the target-select mechanic.
class ITargetSelector {
public:
    virtual ~ITargetSelector() = default;
    virtual bool TryGetTarget(std::span<const Ref<TargetRule>> customRules, Vector3Int &target) = 0;
};

// A goal that counts blocks.
class IBlockGoal {
public:
    virtual ~IBlockGoal() = default;
    virtual bool MatchesDef(const Block &block) const = 0;
};

// One board that plays on while the player moves. It holds the cells and blocks, moves the blocks, runs the tasks and
// draws all random numbers. All rules are components that designers list. They are set up and ticked in the order of
// that list.
//
// To load a board, call Initialize(), let a BoardState write the cells and blocks, then call FinalBoardSetup(). After
// that the board changes only in ticks, so equal loads with equal input in the same ticks give equal games.
class BoardSimulator final : public Component, public ISimulatorState {
public:
    BoardSimulator();
    ~BoardSimulator() override;

    // --- Events ---

    // Raised when a cell becomes free for a new block.
    OrderedEvent<Vector3Int> onCellBecameAvailable;
    OrderedEvent<Vector3Int> onCellAdded;
    // Raised before and after a cell is removed from the board.
    OrderedEvent<Vector3Int> onCellRemove, onCellRemoved;
    // Also raised when a block that was taken off the board comes back, as in each swap.
    OrderedEvent<Block> onBlockAdded;
    OrderedEvent<Block> onBlockChangedCells;
    // Raised when a block has reached the cell that it was moving to. The block may go on at once.
    OrderedEvent<Block> onBlockArrived;
    // Raised when a block that rests on its cell was unlocked.
    OrderedEvent<Block> onBlockUnlocked;
    // Tells listeners outside the board that a block breaks.
    Signal<BoardSimulator, const Block &> OnBlockBreakPassOut;

    // --- Loading and ticks ---

    void Initialize(int32_t seed);
    void FinalBoardSetup();
    void Tick(const PuzzleGame::Tick &tick);
    // Whether anything moves or waits. Between two steps of a fall there is one quiet tick, so only two quiet ticks in
    // a row count as rest.
    bool IsBusy() const { return IsBusyNow() || quietTicks + isTicking < 2; }

    // Returns the first component of this class in the list, or null.
    template <typename T>
    T *TryGetSimulatedComponent() const {
        for (const Ref<SimulatedComponent> &component : simulatedComponents) {
            if (T *found = dynamic_cast<T *>(component.Get()))
                return found;
        }
        return nullptr;
    }
    // Adds a component at the end of the list. It takes part from the next load on.
    void AddSimulatedComponent(SimulatedComponent &component);

    PuzzleGame::BoardSpace &BoardSpace() { return boardSpace; }
    const PuzzleGame::BoardSpace &BoardSpace() const { return boardSpace; }
    Norvex::Randomizer &Randomizer() { return randomizer; }
    PuzzleGame::Scheduler &Scheduler() { return scheduler; }
    PuzzleGame::BlockMover &BlockMover() { return blockMover; }
    PuzzleGame::BigBlockFilter &BigBlockFilter() { return bigBlockFilter; }

    // --- Cells ---

    SlotView<Vector3Int> Cells() const { return boardSpace.Cells(); }
    SlotView<Vector3Int> OccupiedCells() const { return boardSpace.OccupiedCells(); }
    SlotView<Vector3Int> UnreservedCells() const { return boardSpace.UnreservedCells(); }
    bool TileExists(const Vector3Int &cell) const override { return boardSpace.Contains(cell); }
    void AddCell(const Vector3Int &cell);
    void RemoveCell(const Vector3Int &cell);
    static constexpr Vector3Fix64 GetCellCenter(const Vector3Int &cell) { return Vector3Fix64::CenterOf(cell); }

    // The traits of a cell, or null.
    const TraitSet *CellTraits(const Vector3Int &cell) const { return CellTraits(boardSpace.NumberOf(cell)); }
    const TraitSet *CellTraits(int32_t number) const {
        const int32_t place = size_t(number) < cellTraitsPlaces.size() ? cellTraitsPlaces[size_t(number)] : 0;
        return place ? &cellsTraits[size_t(place) - 1].traits : nullptr;
    }
    // Whether the cell's trait is exactly 1; Block::GetTraitBool accepts any value but 0. Returns false for a cell
    // without any traits, even if the trait's default is 1.
    bool IsCellTraitBool(const Vector3Int &cell, const Ref<Trait> &trait) const {
        return IsCellTraitBool(boardSpace.NumberOf(cell), trait);
    }
    bool IsCellTraitBool(int32_t number, const Ref<Trait> &trait) const {
        const TraitSet *traits = CellTraits(number);
        return traits && traits->GetValue(trait) == 1;
    }
    struct TraitsOfCell {
        Vector3Int cell;
        TraitSet traits;
    };
    const std::vector<TraitsOfCell> &CellsTraits() const { return cellsTraits; }
    void SetCellsTraits(std::vector<TraitsOfCell> traits);

    bool CanReserve(const Vector3Int &cell) const override {
        return !boardSpace.IsLocked(cell) && !boardSpace.IsReserved(cell);
    }
    void Reserve(const Vector3Int &cell, const Block &block) { boardSpace.Reserve(cell, block); }

    // --- Blocks ---

    SlotView<Block> Blocks() const { return {blocks, blocksByNumber}; }
    // The block's cell must be a cell of the board.
    void AddBlock(const Block &block) override;
    void RemoveBlock(const Block &block) override;
    // The block that stands on the cell, or none.
    Block GetBlock(const Vector3Int &cell) const override { return boardSpace.TryGetOccupant(cell); }
    bool Contains(const Block &block) const { return boardSpace.TryGetOccupant(block.Cell()) == block; }
    std::vector<Block> GetShuffledBlocksMatchingDefinitions(std::span<const Ref<BlockDefinition>> definitions);

    bool IsMoving(const Block &block) const { return blockMover.IsMoving(block); }
    void StartTween(BlockMover::Tween &tween) { blockMover.Start(tween); }
    BlockMover::Tween *TryGetTween(const Block &block) const { return blockMover.TryGetTween(block); }

    // --- Locks ---
    // Rules treat locked cells and blocks as out of play.

    bool IsLocked(const Vector3Int &cell) const override { return boardSpace.IsLocked(cell); }
    bool TryLock(const Vector3Int &cell, Locker owner) override { return boardSpace.TryLock(cell, owner); }
    void Unlock(const Vector3Int &cell, Locker owner) override { boardSpace.Unlock(cell, owner); }
    bool IsLocked(const Block &block) const override { return boardSpace.IsLocked(block); }
    bool TryLock(const Block &block, Locker owner) override { return boardSpace.TryLock(block, owner); }
    void Unlock(const Block &block, Locker owner) override { boardSpace.Unlock(block, owner); }

    // --- Targets, hits and goals ---

    // Finds a target by these rules. Returns false if there is none, or no mechanic that selects targets.
    bool TryGetPowerTargetWithCustomRules(std::span<const Ref<TargetRule>> rules, Vector3Int &target);
    // Hits the cell. Returns false if the board has no break mechanic, but true if there was nothing to hit.
    bool TryBreakAt(const Vector3Int &cell);
    std::vector<IBlockGoal *> GetIBlockGoalList() const;
    void OnBlockCompletelyBroken(const Block &block) { bigBlockFilter.RemoveBlockFromFilter(block); }
    void HandlePassOutBlockBreak(const Block &block) { OnBlockBreakPassOut.Raise(block); }
    // Whether the blocks are of the same kind on every cell that is occupied on both boards.
    bool Equals(const BoardSimulator &other) const;

    static void Describe(TypeDescription<BoardSimulator> type);

private:
    struct Ticker {
        ITicker *ticker;
        SimulatedComponent *component;
    };

    bool IsBusyNow() const { return scheduler.IsBusy() || blockMover.IsBusy(); }
    void OnBlockCellChanged(const Block &block);

    Norvex::Randomizer randomizer;
    PuzzleGame::Scheduler scheduler;
    std::vector<Ref<SimulatedComponent>> simulatedComponents;
    // Components that a template adds to the list of its base template.
    std::vector<Ref<SimulatedComponent>> furtherComponents;
    Ref<ITargetSelector> targetSelectMechanic;
    Ref<ICellBreaker> breakMechanic;
    std::vector<Ref<IBlockGoal>> goalControllers;

    PuzzleGame::BoardSpace boardSpace;
    PuzzleGame::BlockMover blockMover;
    PuzzleGame::BigBlockFilter bigBlockFilter;
    SlotList blocks;
    std::vector<Block> blocksByNumber;
    std::vector<Ticker> tickers;
    std::vector<TraitsOfCell> cellsTraits;
    // By cell number: the cell's index in cellsTraits plus 1, or 0 if it isn't in that list.
    std::vector<int32_t> cellTraitsPlaces;
    // How many ticks in a row the board wasn't busy, up to 2.
    int32_t quietTicks = 2;
    bool isTicking = false;
};

template <typename T>
void SimulatedComponent::FindRule(Ref<T> &rule) const {
    if (!rule)
        rule = Simulator().template TryGetSimulatedComponent<T>();
}

}
