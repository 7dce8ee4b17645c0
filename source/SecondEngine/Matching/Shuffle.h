#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"
#include "SecondEngine/Matching/MatchMaker.h"

namespace PuzzleGame {

// Moves the blocks of the board to other cells when the player has no move left, all within one tick. The view only
// shows the result.
class Shuffle final : public Mechanic, public IInitialSetup, public ITicker {
public:
    // Raised when a shuffle begins, with the milliseconds that the view has for it.
    ActiveEvent<int32_t> shuffle;

    void InitialSetup() override;
    // Looks for a move once, when the board comes to rest.
    void Tick(const PuzzleGame::Tick &tick) override;
    void ForceShuffle();
    void SwitchCheckMatchShapes(const Ref<MatchShapesDefinition> &newShapes) { checkMatchShapes = newShapes; }

    static void Describe(TypeDescription<Shuffle> type);

private:
    static constexpr int32_t maxAttempts = 6;
    static constexpr int32_t maxColors = 6;

    bool LiftBlocks();
    void LiftBlocksAgain();
    bool PlaceBlocks();
    void PlaceBlock(size_t index, const Vector3Int &cell);
    void PutBack();
    int32_t CountOfColor(int32_t color) const;

    bool CreatePotentialMatch();
    bool FindPotentialMatchCells(const Vector3Int &cell, const Shape &shape);
    bool AddPotentialMatch();
    bool IsShuffled(const Vector3Int &cell) const;

    Ref<MatchMechanic> match;
    Ref<Trait> shuffleableTrait, colorTrait;
    Ref<MatchShapesDefinition> checkMatchShapes;
    // The trait whose default value is the layer that is shuffled. Null stands for layer 0.
    Ref<Trait> depth;
    int32_t durationMS = 1000;
    MatchMaker matchMaker;

    bool wasBusy = false;
    // The blocks that were lifted off the board, and the cells that wait for them.
    std::vector<Block> shuffleableBlocks;
    std::vector<Vector3Int> shuffleableCells;
    Shape::BreadthFirstEnumerator shapeEnumerator;
    std::vector<Vector3Int> potentialMatchCells;
};

}
