/*
 * Decides when tutorials start, and tells the game's flow when they are over. Each placement
 * subscribes to its events in Register, then enqueues tutorials with the shared tutorialManager
 * and has it show them. The level and map placements answer the flow by dispatching
 * completedTrigger, at once if there is nothing to show. As only one manager serves all
 * placements, they check IsRunning before they start something, and LevelTutorialPlacement keeps
 * flags to tell its own tutorials from those of others.
 */
#include "Game/Tutorials/TutorialPlacements.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/Events/GameControllerEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Events/TutorialEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Tutorials/TutorialLookups.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Presentation/Input/InputController.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;

static void FireCompletedTrigger(const std::string &trigger) {
    StateMachineTrigger event;
    event.Trigger = trigger;
    Norvex::Services::Event()->Dispatch(event);
}

// --- Before a level ---

void LevelTutorialPlacement::Register(Norvex::ITutorialManager &manager) {
    // tutorialManager and eventService are inherited, so the base class registers before they are
    // used.
    BaseTutorialPlacement::Register(manager);
    eventService->AddEventHandler<LevelLoadComplete>(this, &LevelTutorialPlacement::OnLoadLevelComplete);
    eventService->AddEventHandler<LevelUnloadComplete>(this, &LevelTutorialPlacement::OnUnloadLevelComplete);
    eventService->AddEventHandler<Norvex::TutorialStarted>(this, &LevelTutorialPlacement::OnTutorialStarted);
    eventService->AddEventHandler<Norvex::TutorialFinished>(this, &LevelTutorialPlacement::OnTutorialFinished);
}

void LevelTutorialPlacement::OnLoadLevelComplete() {
    // The handlers added below last until the level is unloaded, where handlers.Remove takes them
    // off again. Otherwise the next level would add them a second time.
    firstRun = true;
    runningTutorials = isAnswerDue = false;
    handlers.Add<ShowGameTutorials>(this, &LevelTutorialPlacement::OnShowGameTutorials);
    handlers.Add<LevelPreWinEvent>(this, &LevelTutorialPlacement::OnLevelEnd);
    handlers.Add<LevelPreLoseEvent>(this, &LevelTutorialPlacement::OnLevelEnd);
    for (BoardController *board : PlayedLevel()->Boards())
        board->Commands().Subscribe<ResolveEnd>(Delegate(this, &LevelTutorialPlacement::OnResolveEnd));
}

void LevelTutorialPlacement::OnUnloadLevelComplete() {
    runningTutorials = isAnswerDue = false;
    handlers.Remove();
    // Has to be read before Reset, which ends what is running. The event then goes out only if
    // there was a tutorial whose popups may still be on screen.
    const bool wasRunning = tutorialManager->IsRunning();
    tutorialManager->Reset(true);
    if (wasRunning)
        eventService->Dispatch<Norvex::ResetTutorialComponents>();
}

void LevelTutorialPlacement::OnShowGameTutorials() {
    if (tutorialManager->IsRunning())
        isAnswerDue = !runningTutorials;
    else if (!std::exchange(firstRun, false) || !StartTutorials())
        FireCompletedTrigger(completedTrigger);
}

bool LevelTutorialPlacement::StartTutorials() {
    const LevelDefinition *level = Norvex::ServiceRef<ILevelDataPayload>()->GetLevelDefinition();
    Norvex::TutorialDefinition *own = level ? level->GetTutorial() : nullptr;
    // A level with its own tutorial doesn't fall back on the placement's: if its own shouldn't
    // show, nothing starts. The flag is set before the tutorial is shown, because
    // OnTutorialStarted reads it.
    runningTutorials =
        own ? tutorialManager->Enabled() && own->ShouldShow() : tutorialManager->EnqueueTutorials(this, {}, true);
    if (!runningTutorials)
        return false;
    if (own)
        tutorialManager->ShowTutorial(own);
    else
        tutorialManager->ShowNextTutorial();
    return true;
}

void LevelTutorialPlacement::OnTutorialStarted() {
    if (runningTutorials)
        eventService->Dispatch<ExitPlayGameBehaviour>();
}

bool LevelTutorialPlacement::ReadyForNextTutorial() const {
    const BoardController *board = PlayedBoard();
    const Norvex::ServiceRef<IInputControllerService> input;
    // A resolve count above 0 means that a turn is still going on. If there is no input service,
    // only the board decides.
    return board && board->ResolveCount() == 0 &&
           (!input || input->InputController().InputState() != InputState::POWER);
}

void LevelTutorialPlacement::OnTutorialFinished() {
    // The flag is cleared before the new request, which sets it again if yet another tutorial is
    // already running.
    if (std::exchange(isAnswerDue, false))
        OnShowGameTutorials();
    else if (runningTutorials && ReadyForNextTutorial())
        TutorialsFinished();
}

void LevelTutorialPlacement::OnResolveEnd(ResolveEnd &) {
    if (runningTutorials && !tutorialManager->IsRunning())
        TutorialsFinished();
}

// Ends the running tutorial, whichever placement it belongs to. The one call of TutorialsFinished
// at the end also answers a flow that was still waiting because of isAnswerDue.
void LevelTutorialPlacement::OnLevelEnd() {
    if (!tutorialManager->IsRunning())
        return;
    // Reset first, or the forced end would call TutorialsFinished, too.
    runningTutorials = isAnswerDue = false;
    tutorialManager->ForceCompleteRunningTutorials();
    TutorialsFinished();
}

void LevelTutorialPlacement::TutorialsFinished() {
    // Cleared before the events go out, so that a later TutorialFinished or ResolveEnd doesn't
    // fire the trigger a second time.
    runningTutorials = false;
    eventService->Dispatch<ExitPlayGameBehaviour>();
    FireCompletedTrigger(completedTrigger);
}

// --- On the map ---

void MapTutorialPlacement::Register(Norvex::ITutorialManager &manager) {
    BaseTutorialPlacement::Register(manager);
    eventService->AddEventHandler<CheckMapTutorials>(this, &MapTutorialPlacement::OnCheckMapTutorials);
}

void MapTutorialPlacement::OnCheckMapTutorials() {
    if (tutorialManager->IsRunning())
        return;
    // Added before anything is shown, so that the end of the tutorial can't be missed. The return
    // above also keeps it from being added twice during a tutorial. If nothing was enqueued, the
    // direct call below removes it again.
    handlers.Add<Norvex::TutorialFinished>(this, &MapTutorialPlacement::OnTutorialFinished);
    if (tutorialManager->EnqueueTutorials(this, {}, true))
        tutorialManager->ShowNextTutorial();
    else
        OnTutorialFinished();
}

void MapTutorialPlacement::OnTutorialFinished() {
    // Without this, the end of a later tutorial, say in a level, would fire the map's trigger as
    // well.
    handlers.Remove();
    FireCompletedTrigger(completedTrigger);
}

// --- With a popup ---

void PopupTutorialPlacement::Register(Norvex::ITutorialManager &manager) {
    BaseTutorialPlacement::Register(manager);
    eventService->AddEventHandler<Norvex::PopupDisplayedEvent>(this, &PopupTutorialPlacement::OnPopupDisplayedEvent);
}

void PopupTutorialPlacement::OnPopupDisplayedEvent(Norvex::PopupDisplayedEvent &event) {
    if (!event.CanvasView || tutorialManager->IsRunning())
        return;
    const Type &type = Type::OfObject(*event.CanvasView);
    // Types are compared by address, not by name. The list comes first in the condition, so that
    // popups outside it enqueue nothing.
    if (std::ranges::count(whiteList, &type) > 0 &&
        tutorialManager->EnqueueTutorials(this, std::string(type.Name()), true))
        tutorialManager->ShowNextTutorial();
}

// --- After a new block ---

void SpawnBlockTutorialPlacement::Register(Norvex::ITutorialManager &manager) {
    BaseTutorialPlacement::Register(manager);
    eventService->AddEventHandler<LevelLoadComplete>(this, &SpawnBlockTutorialPlacement::OnLoadLevelComplete);
    eventService->AddEventHandler<LevelUnloadComplete>(this, &SpawnBlockTutorialPlacement::OnUnloadLevelComplete);
    eventService->AddEventHandler<Norvex::ShowTutorialPopup>(this, &SpawnBlockTutorialPlacement::OnShowTutorialPopup);
    // Shows what OnResolveEnd has held back while the boosters were being placed.
    eventService->AddEventHandler<PreGameBoostersFlowComplete>(this, &SpawnBlockTutorialPlacement::ShowEnqueued);
}

void SpawnBlockTutorialPlacement::OnLoadLevelComplete() {
    bubbles.clear();
    enqueuedTutorials = 0;
    for (BoardController *board : PlayedLevel()->Boards()) {
        board->Commands().Subscribe<CreateBlock>(Delegate(this, &SpawnBlockTutorialPlacement::OnCreateBlock));
        board->Commands().Subscribe<MorphBlock>(Delegate(this, &SpawnBlockTutorialPlacement::OnMorphBlock));
        board->Commands().Subscribe<ResolveEnd>(Delegate(this, &SpawnBlockTutorialPlacement::OnResolveEnd));
    }
}

void SpawnBlockTutorialPlacement::OnShowTutorialPopup(Norvex::ShowTutorialPopup &event) {
    // Popups of all placements arrive here. Those without a text aren't counted as speech bubbles.
    if (!event.data.text.empty())
        bubbles.insert(event.data.text);
}

void SpawnBlockTutorialPlacement::OnCreateBlock(CreateBlock &command) { Enqueue(*command.block); }
// A block that changes into another counts as new, too, under the name of the block that it
// becomes.
void SpawnBlockTutorialPlacement::OnMorphBlock(MorphBlock &command) { Enqueue(*command.newBlock); }

void SpawnBlockTutorialPlacement::Enqueue(const BlockModel &block) {
    // With maxBubbles 3 and two bubbles shown, the first new block finds 2 + 0 < 3 and is
    // enqueued. The next finds 2 + 1 < 3 false and is left out, although no third bubble has
    // appeared yet.
    const bool hasRoom = maxBubbles == 0 || std::ssize(bubbles) + enqueuedTutorials < maxBubbles;
    if (hasRoom && !tutorialManager->IsRunning() && tutorialManager->EnqueueTutorials(this, block.name.Text(), false))
        ++enqueuedTutorials;
}

// Explains new blocks at the end of a turn. While the boosters that the player has brought along are being placed, the
// explanations wait until all are in place.
void SpawnBlockTutorialPlacement::OnResolveEnd(ResolveEnd &) {
    const Norvex::ServiceRef<IGameController> flow;
    if (!flow || !flow->IsInState("Pre-Game Boosters"))
        ShowEnqueued();
}

// Nothing is explained after the turn that ends the level, or in its celebration: the block waits for another level.
void SpawnBlockTutorialPlacement::ShowEnqueued() {
    const bool isPlayed = Norvex::ServiceRef<ILevelManager>()->LevelStatus() == LevelState::PLAYING;
    // The exchange stands first, so the count returns to 0 even if nothing can be shown now.
    if (std::exchange(enqueuedTutorials, 0) > 0 && isPlayed && !tutorialManager->IsRunning())
        tutorialManager->ShowNextTutorial();
}

// --- Descriptions ---

void LevelTutorialPlacement::Describe(TypeDescription<LevelTutorialPlacement> type) {
    // Only the settings are described; flags and handlers belong to the running level and are set
    // up by the events.
    type.Base<BaseTutorialPlacement>().Fields<&LevelTutorialPlacement::completedTrigger>();
}
void MapTutorialPlacement::Describe(TypeDescription<MapTutorialPlacement> type) {
    type.Base<BaseTutorialPlacement>().Fields<&MapTutorialPlacement::completedTrigger>();
}
void PopupTutorialPlacement::Describe(TypeDescription<PopupTutorialPlacement> type) {
    type.Base<BaseTutorialPlacement>().Fields<&PopupTutorialPlacement::whiteList>();
}
void SpawnBlockTutorialPlacement::Describe(TypeDescription<SpawnBlockTutorialPlacement> type) {
    type.Base<BaseTutorialPlacement>().Fields<&SpawnBlockTutorialPlacement::maxBubbles>();
}
DESCRIBED_TYPE(LevelTutorialPlacement, "Tarrowby.LevelTutorialPlacement")
DESCRIBED_TYPE(MapTutorialPlacement, "Tarrowby.MapTutorialPlacement")
DESCRIBED_TYPE(PopupTutorialPlacement, "Tarrowby.PopupTutorialPlacement")
DESCRIBED_TYPE(SpawnBlockTutorialPlacement, "Tarrowby.SpawnBlockTutorialPlacement")

}
