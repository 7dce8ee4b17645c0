#pragma once

#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace MatchGame {
class EffectorControllerDefinition;
}

namespace PuzzleGame {

// Shows moves of the player: a block that slides to another cell, two that change places, and swaps that aren't
// allowed.
class MoveBlockView final : public Component {
public:
    void ApplyMove(Fix64 duration, const Block &block, const Vector3Int &cell);
    // Nudges the block towards the cell, and back.
    void ApplyMoveFail(Fix64 duration, const Block &block, const Vector3Int &cell);
    void ApplySwap(Fix64 duration, const Block::Pair &pair);
    // Lets the blocks change places, and then move back.
    void ApplySwapFail(Fix64 duration, const Block::Pair &pair);

    void ShowSwapDirectionEffectors(const Vector3Int &cell0, const Vector3Int &cell1);
    void ShowDirectionEffector(Directions::Key direction, const Vector3Int &cell);
    static Directions::Key GetDirectionFromNeighborCell(const Vector3Int &origin, const Vector3Int &destination);

    static void Describe(TypeDescription<MoveBlockView> type);

private:
    // Moves the block's view to the place. With isReleased the view follows its block again afterwards.
    Routine Animate(float seconds, Block block, Vector3 place, bool isReleased);
    Routine Nudge(float seconds, Block block, Vector3Int cell);
    Routine AnimateSwapFail(float seconds, Block::Pair pair);

    Ref<Reference::BoardController> boardController;
    // In the order north, south, east, west.
    std::vector<Ref<MatchGame::EffectorControllerDefinition>> directionEffectorControllerDefinition;
};

}
