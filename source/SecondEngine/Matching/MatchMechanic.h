#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Core/Queue.h"
#include "SecondEngine/Events/OrderedEvent.h"
#include "SecondEngine/Matching/Match.h"
#include "SecondEngine/Matching/MatchCombo.h"
#include "SecondEngine/Matching/MatchMaker.h"

namespace PuzzleGame {

class PassThroughMechanic;

// Decides which blocks match. Other mechanics move and break them.
//
// A swap is judged before anything moves: TrySwap() raises onSwapMatched or onSwapFailed, and locks the cells of the
// matches to come. The swap mechanic moves the blocks, and reports back by OnSwapped(). The next tick looks for the
// best shapes, and raises onMatched for each.
class MatchMechanic final : public Mechanic, public IInitialSetup, public ITicker {
public:
    // Raised at the end of a tick, once for each cell that is to be broken.
    OrderedEvent<Vector3Int> onBreakAt;
    OrderedEvent<Block::Pair> onSwapMatched, onSwapFailed;
    // Raised with a block, and the empty cell that it is to move into.
    OrderedEvent<Block, Vector3Int> onMoveToEmptyMatched, onMoveToEmptyFailed;
    OrderedEvent<Block::Combo> comboMatched;
    OrderedEvent<Match> onMatched;

    void InitialSetup() override;
    void Tick(const PuzzleGame::Tick &tick) override;

    // Decides whether the player may swap the blocks on these cells. Does nothing if a cell is locked, moving or empty.
    void TrySwap(const DualVector3Int &pair);
    // Raises onMoveToEmptyMatched if the block on the first cell may move to the empty second one, or else
    // onMoveToEmptyFailed. A locked or moving block is ignored.
    void TryMoveToEmpty(const DualVector3Int &pair);
    // Called when the blocks have moved. The matches that were found before the move take effect now.
    void OnSwapped(const Block::Pair &pair);
    void OnMovedToEmpty(const Block &block, const Vector3Int &cell);
    // Has the next tick look for a match with this block. Called when the block has come to rest.
    void Inspect(const Block &block);

    // Whether the block is part of a match where it stands.
    bool CheckMatch(const Block &block);
    // Whether the block would be part of a match on that cell.
    bool CheckMatchAt(const Block &block, const Vector3Int &cell);
    // Whether swapping what is on the two cells would be a valid move.
    bool CellsHasFutureMatches(const Vector3Int &cell0, const Vector3Int &cell1);
    bool IsCombo(const Block &block0, const Block &block1) const { return comboSet.IsCombo(block0, block1); }
    bool IsMovable(const Block &block) const { return block.GetTraitBool(movableTrait); }
    const PuzzleGame::MatchMaker &MatchMaker() const { return matchMaker; }
    void SwitchMatchShapes(const Ref<MatchShapesDefinition> &newMatchShapes) { matchShapes = newMatchShapes; }

    static void Describe(TypeDescription<MatchMechanic> type);

private:
    // A list whose new matches reuse the memory of removed ones.
    class MatchList {
    public:
        int32_t Count() const { return count; }
        Match &operator[](int32_t index) { return matches[size_t(index)]; }
        Match &Add();
        void Remove(int32_t index);
        void Clear();

    private:
        std::vector<Match> matches;
        int32_t count = 0;
    };

    bool ValidCell(const Vector3Int &cell, Block &block) const;
    bool IsValid(const Vector3Int &cell) const;
    void LogInvalid(const Vector3Int &cell) const;
    bool IsEmptyAndOpen(const Vector3Int &cell) const;
    bool IsPassThrough(const Vector3Int &cell) const;

    void Lock(const Vector3Int &cell);
    void UnLock(const Vector3Int &cell);
    void LockMatchCells(const Match &match, const DualVector3Int &skip);

    bool FindGroup(const Block &block, const Vector3Int &cell);
    Match *CreateMatch(const Block &block, const Vector3Int &cell, MatchList &list);
    static bool PreventOverlappingMatches(std::vector<Vector3Int> &cells, MatchList &list, int32_t quality,
                                          bool removeSmaller);

    void HandleSwapped(const Block::Pair &pair);
    void InspectBlocks();
    bool BreakSwappable(const Block &block);
    bool ReevaluateMatches(const Block &block);
    void BreakCombos();
    void BreakMatches();
    void AddToBreak(const Vector3Int &cell);

    Ref<PassThroughMechanic> passThroughMechanic;
    Ref<MatchShapesDefinition> matchShapes;
    Ref<Trait> movableTrait;
    // Set on both blocks of a combo, because the effect of the combo replaces their own effects.
    Ref<Trait> suppressBreaker, suppressBreak;
    // A block with this trait breaks as soon as it was swapped.
    Ref<Trait> breakableSwap;
    Ref<Trait> spawnerCellTrait;
    // Set on all blocks that are about to be broken.
    TraitSet additionalMatchTraitSet;
    PuzzleGame::MatchMaker matchMaker;
    ComboSet comboSet;

    // The matches of this tick, and those of moves that are on their way.
    MatchList matches, pendingMatches;
    Queue<Block> movedBlocks, movedLockedBlocks;
    Queue<Block::Pair> reeval;
    Queue<Block::Combo> combos;
    // Cells, as their numbers in the BoardSpace.
    SlotList cellsToCheckMatches, cellsToBreak, lockedCells;
    // The cells of the group that FindGroup() found last.
    SlotList matchGroup;
    std::vector<Vector3Int> tempMatchedCells, matchedCells;
};

}
