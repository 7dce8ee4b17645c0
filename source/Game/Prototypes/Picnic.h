#pragma once

#include "Game/Launch/MiniGameState.h"
#include "Hostside/Text/Label.h"
#include "SecondEngine/BoxSmash/Orders.h"
#include "SecondEngine/Core/Directions.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace PuzzleGame {
class MatchMechanic;
}

namespace Tarrowby {

class CameraToBoundsFitter;

// The small game before a new player's first level: he packs pastries for a picnic by the rule of level 1. It ends
// once, however it ends, and then that level begins.
class Picnic final : public Component {
public:
    // A swap of the player. The next one waits until all rests.
    void TrySwap(const PuzzleGame::DualVector3Int &pair);
    // Any match shows that he has understood.
    void EndGuide();
    // All is packed, or the time is up. There is a moment to read what is said about it.
    void Win() { Rest(*done); }
    void OnTimeUp() { Rest(*late); }
    void End();
    bool IsResting() const { return isResting; }

    static void Describe(TypeDescription<Picnic> type);

protected:
    void OnStart() override;

private:
    void Rest(SceneObject &lastWords);
    Routine EndSoon();

    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<PuzzleGame::BoardState> boardState;
    Ref<PuzzleGame::MatchMechanic> match;
    Ref<PuzzleGame::TimeRemainTimer> timer;
    Ref<CameraToBoundsFitter> fitter;
    // Shows the first swap.
    std::vector<Ref<SceneObject>> guide;
    // What to do, with all cards. A new one may still be dealt after the last that counted.
    Ref<SceneObject> orders;
    // What the player reads at the end.
    Ref<SceneObject> done, late;
    Ref<MiniGameEndedDispatcher> dispatcher;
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
    int32_t shown = -1;
};

}
