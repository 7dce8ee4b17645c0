#pragma once

#include "Game/Launch/MiniGameState.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"
#include "SecondEngine/BoxSmash/Orders.h"
#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace Norvex {
class TutorialDefinition;
}
namespace PuzzleGame {
class MatchMechanic;
}

namespace Tarrowby {

class CameraToBoundsFitter;

// The small game before a new player's first level: he packs orders of pastries for a picnic, by the rule of level 1.
// However it ends, level 1 follows.
class Picnic final : public Component {
public:
    // Called for a swap of the player. The next swap has to wait until the board rests.
    void TrySwap(const PuzzleGame::DualVector3Int &pair);
    // Called at any match, which shows that the player has understood.
    void EndGuide();
    // Called when all pieces of the order have broken.
    void PackOrder();
    // Called after the last order. The player gets a moment to read the text at the end.
    void Win();
    void End();
    bool IsResting() const { return isResting; }
    const PuzzleGame::Reference::BoardController &Board() const { return *boardController; }
    // A swap near the middle, where the player looks, that serves the order if possible. The piece that will match
    // comes first. Empty if there is no swap.
    std::optional<PuzzleGame::DualVector3Int> FindSwap() const;

    static void Describe(TypeDescription<Picnic> type);

protected:
    void OnStart() override;

private:
    void OnUpdate() override;
    void ShowSwap(const PuzzleGame::DualVector3Int &pair);
    void HideHand();
    Routine HandOverOrder();
    Routine FlyToPlate(Ref<ClipPlayer> basket);
    Routine EndSoon();

    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<PuzzleGame::BoardState> boardState;
    Ref<PuzzleGame::MatchMechanic> match;
    Ref<CameraToBoundsFitter> fitter;
    // The clip that removes the dark layer over the board after the player's first match. Until then, `holes` in the
    // layer show him the two pieces to swap.
    Ref<ClipPlayer> guide;
    std::vector<Ref<Transform>> holes;
    Ref<SceneObject> hand;
    // The tutorial that would teach the same as this game. It is marked as completed, so that it doesn't come later.
    Ref<Norvex::TutorialDefinition> lesson;
    // Holds the instructions and the card of the current order.
    Ref<SceneObject> orders;
    Ref<PuzzleGame::BoxSmash::OrderController> order;
    Ref<PuzzleGame::BoxSmash::BlockGoalController> goal;
    // One basket for each packed order. Its clip lets it fly to its plate.
    std::vector<Ref<ClipPlayer>> baskets;
    // The text at the end.
    Ref<SceneObject> done;
    Ref<MiniGameEndedDispatcher> dispatcher;

    bool isGuided = true;
    // The seconds since the player or the board last moved.
    float restedFor = 0;
    size_t packed = 0;
    Routine flight;
    bool isResting = false;
    bool isOver = false;
};

// Shows what is left of an order.
class PicnicOrderLabel final : public Component {
public:
    static void Describe(TypeDescription<PicnicOrderLabel> type);

private:
    void OnUpdate() override;

    Ref<PuzzleGame::BoxSmash::BlockGoalController> goal;
    Ref<Label> label;
    Ref<ClipPlayer> pop;
    int32_t shown = -1;
};

}
