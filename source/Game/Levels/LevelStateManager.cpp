/*
 * Turns the board's remaining moves and the completion of the goals into a single level state.
 * Loading a level hooks into the goals and starts in PLAYING, and unloading resets everything. In
 * between, the goal callback and the purchase events only set flags, so a win or loss shows up in
 * State only once CheckState is called, which needs a current board.
 */
#include "Game/Levels/LevelStateManager.h"

#include "Game/Events/MoveEvents.h"
#include "Game/Player/LevelUtil.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

using namespace MatchGame;

LevelStateManager::LevelStateManager(ILevelManager &levelManager) : levelManager(levelManager) {
    const auto events = Norvex::Services::Event();
    events->AddEventHandler<DesperateBuyPurchaseFlowStartEvent>(this, &LevelStateManager::OnPurchaseStart);
    events->AddEventHandler<DesperateBuyPurchaseFlowCompleteEvent>(this, &LevelStateManager::OnPurchaseComplete);
}

bool LevelStateManager::IsInLevel() {
    const Norvex::ServiceRef<ILevelManager> levels;
    const auto *const state = levels ? levels->GetModule<LevelStateManager>() : nullptr;
    return state && state->IsLevelLoaded();
}

void LevelStateManager::OnLevelLoaded(BlockGoalSet *goals) {
    State = LevelState::PLAYING;
    goalsAreMet = false;
    HadNewMechanicsActiveWhenPlaying = LevelUtil::IsInLevelNewGameplay();
    if (goals)
        goals->onComplete.Set(Delegate(this, &LevelStateManager::OnGoalsMet));
}

void LevelStateManager::OnLevelUnloaded() {
    State = LevelState::UNLOADED;
    goalsAreMet = false;
    despBuyPurchaseFlowInProgress = false;
}

LevelState LevelStateManager::CheckState() {
    const BoardController &board = *levelManager.GetBoardController()->CurrentBoard();
    // With 0 moves left, met goals still give WON, while unmet goals give LOST. If a purchase is
    // under way, the latter stays PLAYING until a check after its completion.
    const bool mayGoOn = (board.GetCurrentMoveCount() > 0 || goalsAreMet) && !board.HasNoLegalMoves();
    if (!mayGoOn && !despBuyPurchaseFlowInProgress)
        State = LevelState::LOST;
    else
        State = goalsAreMet ? LevelState::WON : LevelState::PLAYING;
    return State;
}

}
