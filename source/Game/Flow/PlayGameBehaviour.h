#pragma once

#include "Engine/Utilities/StateActions.h"

namespace MatchGame {
class BoardController;
class ResolveEnd;
}

namespace Tarrowby {

// Belongs to the state in which a level is played. Turns the board's input on when the state is entered, and off when
// it is left, so "triggerOn" has to be "Both". Sets the trigger "ShowPGBs", which interrupts play once, when it is time
// for the boosters that were chosen before the level.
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
