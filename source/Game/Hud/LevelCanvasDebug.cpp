/*
 * Acts on the running level by going through the level manager: the functions find its board,
 * simulator or modules, change them directly and then dispatch the event that tells the rest of
 * the game. The winning functions first complete the block goals through MeetGoals() and then
 * differ in the event they send. Win() and QuickWin() share debugWinPressed, which
 * OnLoadLevelComplete() resets for the next level. The automatic player is created at its first
 * use and is then kept and reused.
 */
#include "Game/Hud/LevelCanvasView.h"

#include "Game/Debug/ILevelTools.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Levels/GameMoves.h"
#include "Game/Levels/LevelStateManager.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

// What developers can do to the level that is played, such as winning it. Most of these functions do nothing without a
// level.
namespace Tarrowby {

using Norvex::Services;

namespace {

// The level manager must be registered as a service. Whether it has a level is a separate
// question, which DebuggedRules() answers.
MatchGame::ILevelManager &DebuggedLevel() { return *Norvex::ServiceRef<MatchGame::ILevelManager>(); }

// Null while the manager has no board controller, which the callers take as "no level".
MatchGame::Simulator *DebuggedRules() {
    MatchGame::IBoardController *board = DebuggedLevel().GetBoardController();
    return board ? &board->CurrentBoard()->GetSimulator() : nullptr;
}

}

// Dereferences the rules unchecked, so callers test DebuggedRules() first. Rules without block
// goals are fine: only the booster suggestion is withdrawn then.
void LevelCanvasView::MeetGoals() const {
    CancelBoosterSuggestion();
    if (MatchGame::BlockGoalSet *goals = DebuggedRules()->GetBlockGoalSet())
        goals->onComplete.Invoke(true);
}

void LevelCanvasView::Win() {
    // The exchange has to come last. A call that is refused because the board is still resolving
    // must not use up the one win that the level allows.
    if (!DebuggedRules() || DebuggedRules()->IsResolving() || std::exchange(debugWinPressed, true))
        return;
    MeetGoals();
    Services::Event()->Dispatch<WinLevel>();
}

void LevelCanvasView::QuickWin() {
    if (!DebuggedRules() || std::exchange(debugWinPressed, true))
        return;
    MeetGoals();
    Services::Event()->Dispatch<MatchGame::QuickWinLevel>();
    if (autoLevelPlayer)
        autoLevelPlayer->Stop(ILevelPlayerLite::EControllerState::Exit);
}

void LevelCanvasView::WinWithStars(int32_t stars) {
    // Held back by the blockade of the banner's input, not by debugWinPressed.
    if (!DebuggedRules() || Services::Blockade()->IsBlocked(int32_t(GameSpecificBlockadeType::BannerInput)))
        return;
    MeetGoals();
    WinLevelWithStars event;
    event.Stars = stars;
    Services::Event()->Dispatch(event);
}

void LevelCanvasView::Lose() {
    if (!DebuggedRules())
        return;
    CancelBoosterSuggestion();
    // The count is zero before LevelMoveConsume goes out, and the state is LOST before
    // LoseLevelFlow does, so handlers of either event find the level as it should be by then. The
    // displayed number is set separately from the real one.
    GameMoves &moves = *DebuggedLevel().GetModule<GameMoves>();
    moves.SetValue(0);
    Services::Event()->Dispatch<MatchGame::LevelMoveConsume>();
    moves.SetUIValue(0);
    DebuggedLevel().GetModule<LevelStateManager>()->State = MatchGame::LevelState::LOST;
    Services::Event()->Dispatch<LoseLevelFlow>();
}

void LevelCanvasView::AddMove() {
    if (DebuggedRules())
        DebuggedLevel().GetModule<GameMoves>()->Add(1);
}

void LevelCanvasView::ConsumeMove() {
    // With 2 moves left, one is taken and 1 remains; with 1 left, nothing happens.
    if (GameMoves &moves = *DebuggedLevel().GetModule<GameMoves>(); moves.GetValue() > 1)
        moves.DecrementMoves();
}

void LevelCanvasView::AutoPlay() {
    // Only the first call loads and instantiates the template. Without a template there is no
    // player, and the function returns below.
    if (!autoLevelPlayerTemplate.IsEmpty() && !autoLevelPlayer) {
        const auto model = ContentLoader::Current().Load<SceneObject>(autoLevelPlayerTemplate);
        autoLevelPlayer = Instantiate(model, GetTransform())->GetComponent<ILevelPlayerLite>();
    }
    const MatchGame::ILevelManager &level = DebuggedLevel();
    if (!autoLevelPlayer || level.LevelStatus() != MatchGame::LevelState::PLAYING)
        return;
    // A player that reports its game as over is idle, so it is started; otherwise it is at work,
    // and the same call stops it.
    if (autoLevelPlayer->IsGameOver())
        autoLevelPlayer->Play(*level.GetBoardController(), *level.LoadedLevel());
    else
        autoLevelPlayer->Stop(ILevelPlayerLite::EControllerState::Exit);
}

void LevelCanvasView::OnEnterPlayGameBehaviour() {
    // This is called again whenever play resumes after a popup, so the automatic player may still be playing.
    const bool isPlaying = autoLevelPlayer && !autoLevelPlayer->IsGameOver();
    // AutoPlay() is a toggle, so calling it for a player that is still at work would stop it.
    if (const Norvex::ServiceRef<ILevelPlayerLiteConfig> config; config && config->AutoStart() && !isPlaying)
        AutoPlay();
}

void LevelCanvasView::TuningOverlayToggle() {
    // A reference to the shared flag, so flipping it here changes the setting itself.
    bool &isShown = IBoardTuningOverlay::ENABLED();
    isShown = !isShown;
    Services::Event()->Dispatch<Norvex::DebugMenuClose>();
}

}
