#pragma once

#include "Engine/Utilities/StateActions.h"

namespace MatchGame {
class BoardController;
class ResolveEnd;
}

namespace Tarrowby {

// Turns the board's input on when its state begins and off when it ends, so "triggerOn" has to be "Both". Sets the
// trigger "ShowPGBs" when it is time for the boosters that the player chose before the level.
class PlayGameBehaviour final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<PlayGameBehaviour> type);

private:
    void PerformAction(Animator &animator) override;
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override;
    void OnTurnEnd(MatchGame::ResolveEnd &command);
    static MatchGame::BoardController *Board();
    static bool AreBoostersDue();

    Animator *flow = nullptr;
};

}
