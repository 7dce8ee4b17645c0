/*
 * Runs the stretch of play that belongs to one state of the flow. On entry, boosters that are
 * unhandled and already due end the state at once through a trigger; otherwise the entry event
 * goes out. If they are still to come, each turn's end checks again until the state is left. The
 * exit then takes back the subscription and announces the end of play.
 */
#include "Game/Flow/PlayGameBehaviour.h"

#include "Game/Flow/GameController.h"
#include "Game/Levels/LevelDefinition.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

BoardController *PlayGameBehaviour::Board() {
    IBoardController *level = Norvex::ServiceRef<ILevelManager>()->GetBoardController();
    return level ? level->CurrentBoard() : nullptr;
}

// Whether it is time for the boosters that were chosen before the level. A level can have them come after some moves.
bool PlayGameBehaviour::AreBoostersDue() {
    // The cast is to a reference, so a loaded level of another type throws std::bad_cast instead
    // of giving null.
    const auto &level = dynamic_cast<const LevelDefinition &>(*Norvex::ServiceRef<ILevelManager>()->LoadedLevel());
    return Board()->GetSimulator().IncrementMoveCount() >= level.modelPrototype.pregameBoostersAtMove;
}

void PlayGameBehaviour::PerformAction(Animator &animator) {
    if (!animator.GetBool(GameControllerState::HANDLED_PGBS)) {
        // Returns before EnterPlayGameBehaviour is dispatched, so play doesn't open while the flow
        // moves on to the boosters.
        if (AreBoostersDue())
            return animator.SetTrigger(GameControllerState::SHOW_PGBS);
        // Set together with the subscription, so OnTurnEnd never finds it null.
        flow = &animator;
        Board()->Commands().Subscribe<ResolveEnd>(Delegate(this, &PlayGameBehaviour::OnTurnEnd));
    }
    EnterPlayGameBehaviour event;
    event.Context = "PlayGameBehaviour";
    Services::Event()->Dispatch(event);
}

void PlayGameBehaviour::OnTurnEnd(ResolveEnd &) {
    if (AreBoostersDue())
        flow->SetTrigger(GameControllerState::SHOW_PGBS);
}

void PlayGameBehaviour::OnStateExited(Animator &, const AnimatorStateInfo &) {
    if (!IsTriggeredOn(Trigger::Exit))
        return;
    // The board may be gone by now. The exit event is dispatched even then.
    if (BoardController *board = Board())
        board->Commands().Unsubscribe<ResolveEnd>(Delegate(this, &PlayGameBehaviour::OnTurnEnd));
    Services::Event()->Dispatch<ExitPlayGameBehaviour>();
}

void PlayGameBehaviour::Describe(TypeDescription<PlayGameBehaviour> type) { type.Base<AbstractStateAction>(); }
DESCRIBED_TYPE(PlayGameBehaviour, "Tarrowby.PlayGameBehaviour")

}
