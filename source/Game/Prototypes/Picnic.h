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

// The small game before a new player's first level: he packs pastries for a picnic by the rule of level 1, one order
// after the other. It ends once, however it ends, and then that level begins.
class Picnic final : public Component {
public:
    // A swap of the player. The next one waits until all rests.
    void TrySwap(const PuzzleGame::DualVector3Int &pair);
    // Any match shows that he has understood.
    void EndGuide();
    // All that the order asks for has broken.
    void PackOrder();
    // That was the last one. There is a moment to read what is said about it.
    void Win();
    void End();
    bool IsResting() const { return isResting; }
    const PuzzleGame::Reference::BoardController &Board() const { return *boardController; }
    // Near the middle, where he looks, and one that serves the order if any does: the piece that will match comes
    // first. None without a move.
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
    // The hand shows the first swap, on a shade with holes for its two pieces. The clip takes that away.
    Ref<ClipPlayer> guide;
    std::vector<Ref<Transform>> holes;
    Ref<SceneObject> hand;
    // What he need not be taught again.
    Ref<Norvex::TutorialDefinition> lesson;
    // What to do, with the card.
    Ref<SceneObject> orders;
    Ref<PuzzleGame::BoxSmash::OrderController> order;
    Ref<PuzzleGame::BoxSmash::BlockGoalController> goal;
    // Each packed order is one, and flies to its plate. The clip lets it land.
    std::vector<Ref<ClipPlayer>> baskets;
    // What the player reads at the end.
    Ref<SceneObject> done;
    Ref<MiniGameEndedDispatcher> dispatcher;

    bool isGuided = true;
    // Seconds in which neither he nor the board has moved.
    float restedFor = 0;
    size_t packed = 0;
    Routine flight;
    bool isResting = false;
    bool isOver = false;
};

// What is left of an order.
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
