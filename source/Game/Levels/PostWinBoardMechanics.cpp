/*
 * Spends the moves left after a win: tokens fly from the moves counter to blocks, and the board is
 * told when each one lands. Execute starts a run on one of two boards, that of
 * newEngineBoardController if it is set, and both launch tokens through ConsumeMove. On the usual
 * board PreProcessMorphBlockCommand holds each change back until the landing calls Resume, while
 * TickMove counts the shown moves down at its own pace. Runs finish in End, also when they are
 * skipped or the level is unloaded, and finalResolveEnd then keeps late landings from resuming
 * held commands.
 */
#include "Game/Levels/PostWinBoardMechanics.h"

#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/MoveEvents.h"
#include "Game/Levels/GameMoves.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "SecondEngine/Presentation/BoardController.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

namespace {

using Key = UIComponentRegistryKey;

constexpr float TOKEN_VOLUME = 0.5f;

Norvex::UIComponentRegistry &UIComponents() {
    return Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry();
}

Ref<Norvex::Tweener> ConsumerTweener() {
    return UIComponents().Get<Norvex::Tweener>(ScreenOrientation::AutoRotation, Key::ConsumerTweener);
}

// The position of the moves counter in the current orientation of the screen.
Vector3 PlaceOfCounter() {
    const Ref<Component> anchor = UIComponents().Get(Key::ConsumerTweener);
    return anchor->GetTransform()->Position();
}

}

void PostWinBoardMechanics::Initialize(ILevelManager &levels) {
    levelManager = &levels;
    gameMoves = levels.GetModule<GameMoves>();
    // These two handlers stay registered between runs, unlike the one for the screen's
    // orientation, which each run adds and End removes.
    Services::Event()->AddEventHandler<SkipLevelWinFlow>(this, &PostWinBoardMechanics::Skip);
    Services::Event()->AddEventHandler<LevelUnloadComplete>(this, &PostWinBoardMechanics::OnLevelUnloaded);
}

void PostWinBoardMechanics::Execute(const Action &onExecuteComplete) {
    onComplete = onExecuteComplete;
    // Reset before anything starts: if it were still true from the last run, End and Resume would
    // return at once.
    finalResolveEnd = false;
    commandCount = 0;
    Board().GetSimulator().InjectInput<LevelEndInput>("PostWinBoardMechanics.Execute()", true);
    ConsumeRemainingMoves();
}

void PostWinBoardMechanics::SetNewEngineBoardController(PuzzleGame::Reference::BoardController *controller) {
    newEngineBoardController = controller;
}

// Looked up at each use and not stored, since the current board can change from level to level.
// There must be one.
BoardController &PostWinBoardMechanics::Board() const { return *levelManager->GetBoardController()->CurrentBoard(); }

void PostWinBoardMechanics::ConsumeRemainingMoves() {
    handlers.Add<Norvex::ScreenOrientationChangeEvent>(this, &PostWinBoardMechanics::OnScreenOrientationChange);
    // activeConsumerCount is the number of ticks still to come. It is set before the board starts,
    // because the last held command waits for it.
    const int32_t moves = activeConsumerCount = gameMoves->GetValue();
    if (newEngineBoardController)
        newEngineBoardController->ConsumeRemainingMoves(
            moves, Delegate(this, &PostWinBoardMechanics::ConsumeMove),
            Action(this, &PostWinBoardMechanics::OnNewEngineConsumeRemainingMovesEnd));
    else
        ConsumeOnUsualBoard(moves);
    // With an interval of 0.2 and 3 moves, the ticks come after 0.2, 0.4 and 0.6 seconds. If the
    // run has already ended during the calls above, no ticks may start, as End would no longer
    // stop them.
    for (int32_t move = 1; move <= moves && !finalResolveEnd; ++move)
        Start(TickMove(static_cast<float>(move) * interval));
}

void PostWinBoardMechanics::ConsumeOnUsualBoard(int32_t moves) {
    static constexpr std::string_view context = "PostWinBoardMechanics.ConsumeRemainingMoves()";
    // Set before the input, so that the changes which the input causes are already held back.
    Board().Commands().SetPreProcessor<MorphBlock>(Delegate(this, &PostWinBoardMechanics::PreProcessMorphBlockCommand));
    Board().GetSimulator().InjectInput<ConsumeMovesInput>(context, moves);
    levelManager->GetBoardController()->Resolve(context, Delegate(this, &PostWinBoardMechanics::OnFinalResolveEnd));
}

Routine PostWinBoardMechanics::EndAtRest() {
    // The controller is tested at each check, because it can be reset to null during the wait.
    co_await WaitWhile([this] { return newEngineBoardController && newEngineBoardController->Simulator().IsBusy(); });
    End();
}

void PostWinBoardMechanics::Start(const Routine &routine) {
    // Kept so that End can stop whatever is still waiting.
    routines.push_back(Services::Async()->StartRoutine(routine));
}

Routine PostWinBoardMechanics::TickMove(float delay) {
    co_await WaitForSeconds(delay);
    gameMoves->DecrementUIMoves();
    --activeConsumerCount;
}

// --- Changes of blocks ---

void PostWinBoardMechanics::PreProcessMorphBlockCommand(MorphBlock &command, BoardController &board,
                                                        const Action &resumeCommand) {
    // Commands that opt out go on at once and aren't counted.
    if (!command.options.allowPreProcessing)
        return resumeCommand();
    heldCommands.push_back(resumeCommand);
    // Raised before the token is launched, since Resume lowers it and may be called right away.
    ++commandCount;
    const Action resume(this, [this, resumeCommand] { Resume(resumeCommand); });
    // Without a view there is nothing to fly to, so the command goes on without a token.
    if (const BlockView *view = board.TryGetBlockView(command.key))
        ConsumeMove(command.key, view->GetTransform(), resume);
    else
        resume();
}

void PostWinBoardMechanics::Resume(const Action &resumeCommand) {
    // The run is over, so a token that lands now must not set the board going again.
    if (finalResolveEnd)
        return;
    // With 3 commands held, the first two go on as their tokens land (3 to 2, 2 to 1). The last
    // one also waits for the counter, since an end of the run would stop the ticks that are still
    // due.
    if (--commandCount > 0)
        resumeCommand();
    else
        Start(ResumeAfterLastTick(resumeCommand));
}

// Calls resumeCommand once the moves counter has finished counting down.
Routine PostWinBoardMechanics::ResumeAfterLastTick(Action resumeCommand) {
    // The coroutine has its own copy of resumeCommand, as the caller's may be gone by the time the
    // wait is over.
    co_await WaitUntil([this] { return activeConsumerCount <= 0; });
    resumeCommand();
}

// --- Tokens ---

void PostWinBoardMechanics::ConsumeMove(int32_t key, Transform *target, const Action &onConsumed) {
    try {
        Launch(*target, onConsumed);
    } catch (...) {
        Services::GetLogger<PostWinBoardMechanics>().Error(
            "ConsumeMove() failed key: {0} targetTransform: {1} onConsumed: {2}", key, target->Name(),
            static_cast<bool>(onConsumed));
        Norvex::CaughtExceptionLogger::Error<PostWinBoardMechanics>();
        // The caller waits for this, so a token that can't be launched must not leave it waiting.
        onConsumed();
    }
}

void PostWinBoardMechanics::Launch(Transform &target, const Action &onConsumed) {
    const Ref<Norvex::Tweener> tweener = ConsumerTweener();
    tweener->orientation = Screen::Orientation();
    const Vector3 origin = PlaceOfCounter();
    const Ref<Norvex::View> token = Instantiate(consumerPrototype, levelManager->LevelRoot()->GetTransform());
    // Hidden until its tween starts, when OnTokenStarted shows it.
    token->Host()->SetActive(false);
    // Identifies the flight in tweens. Execute doesn't reset the count, so a late token of an
    // earlier run can't erase the entry of a newer one.
    const int32_t number = ++launchedTokens;
    Norvex::TweenEvents events;
    events.onStart = Action(this, [this, token] { OnTokenStarted(token); });
    events.onComplete = Action(this, [this, number, token, tweener, onConsumed] {
        // When the game ends, the screen still completes its tweens, but there is no board to go on with.
        if (tweener && !tweener->Host()->IsEnding())
            OnTokenLanded(number, token, onConsumed);
    });
    // The target is kept beside the tween, so that the flight can be redirected when the screen
    // turns.
    tweens[number] = {&target, tweener->Activate(*token, origin, target.Position(), events)};
}

void PostWinBoardMechanics::OnTokenStarted(const Ref<Norvex::View> &token) {
    if (token)
        token->Show();
    Services::Event()->Dispatch<ConsumeMovesTriggered>();
    Services::Sound()->PlaySound(pieceFlySoundDefinition.Get(), TOKEN_VOLUME);
}

void PostWinBoardMechanics::OnTokenLanded(int32_t number, const Ref<Norvex::View> &token, const Action &onConsumed) {
    Services::Sound()->PlaySound(pieceLandSoundDefinition.Get(), TOKEN_VOLUME);
    // This flight is over, so a turn of the screen must no longer redirect it.
    tweens.erase(number);
    // Lets the board change the piece on which the token has landed.
    onConsumed();
    // onConsumed runs the board's code first, so the token is tested only now, in case it has gone
    // meanwhile.
    if (token)
        token->Discard();
}

void PostWinBoardMechanics::OnScreenOrientationChange() {
    ConsumerTweener()->orientation = Screen::Orientation();
    const Vector3 origin = PlaceOfCounter();
    // Flights under way go on, but both their ends are set anew, since the counter and the blocks
    // may lie elsewhere after the turn.
    for (const auto &[key, flight] : tweens) {
        // If the target has gone, the flight keeps its old path.
        if (!flight.targetTransform)
            continue;
        flight.tween->origin = origin;
        flight.tween->destination = flight.targetTransform->Position();
    }
}

// --- Cleanup ---

void PostWinBoardMechanics::Skip() {
    if (finalResolveEnd)
        return;
    // Makes up for the ticks still to come: with 5 moves and 2 already ticked, the counter drops
    // by 3 more. End then stops the waiting ticks, so no move is counted twice.
    for (; activeConsumerCount > 0; --activeConsumerCount)
        gameMoves->DecrementUIMoves();
    End();
}

void PostWinBoardMechanics::End() {
    // Several paths lead here, and only the first one in a run does the work.
    if (std::exchange(finalResolveEnd, true))
        return;
    Board().GetSimulator().InjectInput<LevelEndInput>("PostWinBoardMechanics.OnFinalResolveEnd()", false);
    // From here on, changes of blocks go ahead without a token.
    Board().Commands().SetPreProcessor<MorphBlock>({});
    for (const Routine &routine : std::exchange(routines, {}))
        routine.Stop();
    handlers.Remove();
    tweens.clear();
    // The member is emptied before the call, so the callback runs once and can itself start a new
    // run that sets it again.
    std::exchange(onComplete, {})();
}

// Drops the callback, as nobody waits for it once the level has been left.
void PostWinBoardMechanics::OnLevelUnloaded() {
    // Has to come before End, which would otherwise call it.
    onComplete = {};
    End();
    // The next level uses the usual board unless a controller is set again.
    newEngineBoardController = nullptr;
    heldCommands.clear();
}

void PostWinBoardMechanics::Describe(TypeDescription<PostWinBoardMechanics> type) {
    // Only the settings of the asset are listed, not the state of a run.
    type.Base<DataAsset>()
        .Fields<&PostWinBoardMechanics::consumerPrototype, &PostWinBoardMechanics::pieceFlySoundDefinition,
                &PostWinBoardMechanics::pieceLandSoundDefinition, &PostWinBoardMechanics::interval>();
}
DESCRIBED_TYPE(PostWinBoardMechanics, "Tarrowby.PostWinBoardMechanics")

}
