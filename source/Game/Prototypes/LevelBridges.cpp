/*
 * Connects a board of the second engine with the level around it: goals, statistics, moves, touch
 * input and the end of the level. Handlers receive what happens on the board and pass it to the
 * level's views, counters and events, while bus events carry added moves, a lost level and the
 * opening of the menu the other way. The usual board stays idle underneath, and its goals and move
 * counter are kept up to date. Services are looked up when needed, and most bridges do nothing if
 * one is absent.
 */
#include "Game/Prototypes/LevelBridges.h"

#include "Game/Events/HudEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Levels/BoardStatsCollector.h"
#include "Game/Levels/GameMoves.h"
#include "Game/Levels/InputControllers.h"
#include "Game/Levels/Sources/INewEngineController.h"
#include "Game/Powers/IPowerManagerService.h"
#include "Game/UI/RegisteredUIComponent.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Presentation/Views/BlockViews.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

#include "BoardPowers/ManagerModules.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Matching/MatchCombo.h"
#include "SecondEngine/Matching/Shape.h"

#include <algorithm>

namespace Tarrowby {

using MatchGame::BlockGoalViewSet;
using Norvex::Services;
using PuzzleGame::Handlers;

void GoalsBridge::Describe(TypeDescription<GoalsBridge> type) {
    type.Base<Component>()
        .Fields<&GoalsBridge::boardController, &GoalsBridge::goals, &GoalsBridge::dooberStartPositionOffset,
                &GoalsBridge::boardViewTransform>()
        .Mark(Handlers<&GoalsBridge::InitialSetup, &GoalsBridge::OnGoalMatched, &GoalsBridge::OnChanged>());
}
DESCRIBED_TYPE(GoalsBridge, "Tarrowby.GoalsBridge")
void StatsBridge::Describe(TypeDescription<StatsBridge> type) {
    // OnHit isn't listed among the handlers, because OnCreated attaches it to the simulator
    // itself.
    type.Base<Component>().Fields<&StatsBridge::boardSimulator, &StatsBridge::hitPoints, &StatsBridge::variant>().Mark(
        Handlers<&StatsBridge::OnMatched, &StatsBridge::OnCombo>());
}
DESCRIBED_TYPE(StatsBridge, "Tarrowby.StatsBridge")
void MovesBridge::Describe(TypeDescription<MovesBridge> type) {
    // OnAddMoves and OnLoseLevel aren't listed here either. They answer events of the bus, and
    // OnCreated adds them.
    type.Base<Component>()
        .Fields<&MovesBridge::movesAdded, &MovesBridge::lose, &MovesBridge::pauser, &MovesBridge::toPause>()
        .Mark(Handlers<&MovesBridge::BeginMove, &MovesBridge::ConsumeMove, &MovesBridge::SetMoves>());
}
DESCRIBED_TYPE(MovesBridge, "Tarrowby.MovesBridge")
void InputBridge::Describe(TypeDescription<InputBridge> type) { type.Base<Component>().Fields<&InputBridge::input>(); }
DESCRIBED_TYPE(InputBridge, "Tarrowby.InputBridge")
void LevelEndDispatcher::Describe(TypeDescription<LevelEndDispatcher> type) {
    type.Base<Component>().Fields<&LevelEndDispatcher::lossDetector>().Mark(
        Handlers<&LevelEndDispatcher::Win, &LevelEndDispatcher::Lose>());
}
DESCRIBED_TYPE(LevelEndDispatcher, "Tarrowby.LevelEndDispatcher")

// --- Goals ---

static MatchGame::BlockDetector *DetectorOf(const Ref<PuzzleGame::BlockDefinition> &definition) {
    // Finds the usual engine's counterpart of a block definition. The result is null without the
    // engine service, so callers have to test it.
    const Norvex::ServiceRef<INewEngineController> engine;
    return engine ? engine->GetMappedBlockDetector(definition) : nullptr;
}

void GoalsBridge::OnCreated() {
    const Norvex::ServiceRef<Norvex::IUserInterfaceService> screens;
    if (!screens)
        return;
    for (const ScreenOrientation layout : {ScreenOrientation::Portrait, ScreenOrientation::LandscapeLeft}) {
        // The same set of views may be registered for both layouts. It is kept once, or each goal
        // would be counted down twice in it.
        auto *views = screens->ComponentRegistry().Get<BlockGoalViewSet>(layout, UIComponentRegistryKey::GoalViewSet);
        if (views && std::ranges::count(goalViewSets, views, &Ref<BlockGoalViewSet>::Get) == 0)
            goalViewSets.emplace_back(views);
    }
}

static MatchGame::Simulator *IdleSimulator() {
    // Gives the simulator of the usual board, or null while there is no level manager or board.
    const Norvex::ServiceRef<MatchGame::ILevelManager> levels;
    MatchGame::IBoardController *board = levels ? levels->GetBoardController() : nullptr;
    return board ? &board->CurrentBoard()->GetSimulator() : nullptr;
}

void GoalsBridge::InitialSetup(const std::vector<PuzzleGame::Match3BoardState::Goal> &newGoals) {
    goalBlocks.clear();
    MatchGame::BlockGoalSet shown;
    for (const PuzzleGame::Match3BoardState::Goal &goal : newGoals) {
        // The order of goalBlocks is the order of the goals, and TellIdleBoard looks a block up by
        // that index. Both lists must be filled in the same pass.
        goalBlocks.push_back(goal.blockDefinition);
        shown.Insert(MatchGame::BlockGoal(DetectorOf(goal.blockDefinition), goal.amount));
    }
    for (const Ref<BlockGoalViewSet> &views : goalViewSets) {
        if (!views)
            continue;
        views->Reset();
        // With no goals the views are only cleared.
        if (newGoals.empty())
            continue;
        views->ShowGoals(shown);
        if (MatchGame::Simulator *idle = IdleSimulator())
            views->InitializeTotalGoal(*idle);
    }
}

void GoalsBridge::OnGoalMatched(const PuzzleGame::Block &block) {
    // Only the cell and the definition are kept, as the block may have changed by the time
    // OnChanged sends its doober.
    matchedGoals.push_back({block.Cell(), block.Definition()});
}

int32_t GoalsBridge::IndexOf(const Ref<PuzzleGame::BaseBlockGoalController> &sender) const {
    // The place of the sender in goals serves as the index of its goal in the views and in
    // goalBlocks, so the three must have the same order. A sender that isn't in the list is given
    // index 0.
    const auto found = std::ranges::find(goals, sender);
    return found != goals.end() ? int32_t(found - goals.begin()) : 0;
}

void GoalsBridge::SetCounts(int32_t index, int32_t count) const {
    for (const Ref<BlockGoalViewSet> &views : goalViewSets) {
        if (!views)
            continue;
        if (views->GoalViews().empty())
            return;
        if (MatchGame::GoalView *goal = views->TryGetBlockGoalView(index))
            goal->SetCount(count);
    }
}

void GoalsBridge::TellIdleBoard(int32_t index, int32_t count) const {
    MatchGame::Simulator *idle = IdleSimulator();
    MatchGame::BlockGoalSet *idleGoals = idle ? idle->GetBlockGoalSet() : nullptr;
    // An index past the known goals, or a block without a counterpart, leaves the idle board
    // unchanged.
    MatchGame::BlockDetector *detector = index < std::ssize(goalBlocks) ? DetectorOf(goalBlocks[index]) : nullptr;
    if (!idleGoals || !detector)
        return;
    // Goals are found by detector and not by index, so the idle board may hold them in another
    // order.
    for (MatchGame::BlockGoal &goal : idleGoals->Goals()) {
        if (goal.blockDetector == detector)
            goal.count = count;
    }
}

void GoalsBridge::OnChanged(const Ref<PuzzleGame::BaseBlockGoalController> &sender, int32_t count) {
    const int32_t index = IndexOf(sender);
    TellIdleBoard(index, count);
    // The first report of a sender only sets the number, since nothing has been collected yet. A
    // sender that isn't in goals is never remembered, so it takes this path each time.
    if (std::ranges::count(knownGoals, sender) == 0) {
        if (std::ranges::count(goals, sender) > 0)
            knownGoals.push_back(sender);
        return SetCounts(index, sender->Count());
    }
    // Later reports send one doober for each block waiting in the queue, and each takes 1 off the
    // view. If three blocks were matched and the count falls from 10 to 7, three doobers fly. All
    // go to the goal of this sender, so the matches of a goal must be reported before its change
    // and before those of another goal.
    while (!matchedGoals.empty()) {
        const MatchedGoal matched = matchedGoals.front();
        matchedGoals.pop_front();
        MatchGame::BlockDetector *detector = DetectorOf(matched.BlockDefinition);
        const Vector3 origin = boardViewTransform ? boardViewTransform->LocalPosition() : Vector3();
        // The cell is taken as a position on the board, and the place of the board and a fixed
        // offset are added: cell (2, 5, 0) on a board at (1, 0, 0) without an offset starts at (3,
        // 5, 0).
        const Vector3 start = origin + dooberStartPositionOffset + Vector3(matched.BlockCell);
        for (const Ref<BlockGoalViewSet> &views : goalViewSets) {
            if (views)
                views->Consume(index, detector ? detector->LoadDoober() : nullptr, start, 1, false, false);
        }
        if (!detector)
            return;
    }
}

// --- Statistics ---

void StatsBridge::OnCreated() {
    stats = dynamic_cast<BoardStatsCollector *>(Services::Container().ResolveOpt<MatchGame::IBoardStatsCollector>());
    // OnHit is attached only if there is a collector of the right type, which is why it may use
    // stats without the test that OnMatched and OnCombo need.
    if (stats)
        boardSimulator->OnBlockBreakPassOut.Add(Delegate(this, &StatsBridge::OnHit));
}

void StatsBridge::OnHit(const PuzzleGame::Block &block) const {
    // A block that still has a hit point has only been damaged, and it isn't counted as broken.
    if (block.GetTraitValue(hitPoints) < 1)
        stats->CountBroken(block.Definition()->Name(), block.GetTraitValue(variant));
}

void StatsBridge::OnMatched(const PuzzleGame::Match &match) const {
    if (stats)
        stats->CountMatch(match.shape->Name());
}

void StatsBridge::OnCombo(const PuzzleGame::Block::Combo &combo) const {
    if (stats)
        stats->CountCombo(combo.combo->block0->Name(), combo.combo->block1->Name());
}

// --- Moves ---

void MovesBridge::OnCreated() {
    const Norvex::ServiceRef<MatchGame::ILevelManager> levels;
    moves = levels ? levels->GetModule<GameMoves>() : nullptr;
    // The handlers are added even without a moves counter, because added moves must still reach
    // movesAdded.
    handlers.Add<AddMoves>(this, &MovesBridge::OnAddMoves);
    handlers.Add<LoseLevelFlow>(this, &MovesBridge::OnLoseLevel);
}

void MovesBridge::RestWithout(int32_t amount) {
    if (!pauser)
        return;
    // Moves that have begun are still in the amount until they are consumed, so they are taken off
    // here. With 3 moves left and 1 begun, 2 remain and play goes on. With 1 left and 1 begun, 0
    // remain and toPause is paused.
    if (amount - begunMoves < 1)
        pauser->PauseAll(toPause, this);
    else
        pauser->UnPauseAll(toPause, this);
}

void MovesBridge::OnAddMoves(AddMoves &event) {
    movesAdded.Invoke(event.Value);
    RestWithout(event.Value);
}

void MovesBridge::BeginMove() {
    // Counted before the check, so that the board already rests when the last move begins and not
    // only when it ends.
    ++begunMoves;
    if (moves)
        RestWithout(moves->GetValue() + moves->MovesToAdd());
}

void MovesBridge::ConsumeMove() {
    // The begun count and the moves counter go down together. The difference that RestWithout
    // tests stays the same, so it isn't tested again: 4 left with 1 begun gives 3, and so does 3
    // left with none begun.
    --begunMoves;
    if (!moves)
        return;
    moves->DecrementMoves();
    // These boards don't always come to rest between two moves, so the level manager is told here that a move has
    // ended.
    Norvex::ServiceRef<MatchGame::ILevelManager>()->OnMoveComplete(false);
}

void MovesBridge::SetMoves(int32_t amount) {
    // BeginMove adds MovesToAdd back to the counter, so both must agree on the total. An amount of
    // 12 with 5 still to add sets the counter to 7, and BeginMove then reads 7 + 5 = 12.
    RestWithout(amount);
    // The amount already includes the moves that the counter has yet to add.
    if (moves)
        moves->SetValue(amount - moves->MovesToAdd());
}

// --- Input and level end ---

void InputBridge::OnCreated() {
    handlers.Add<LevelHudOpenedEvent>(this, &InputBridge::OnMenuOpened);
    handlers.Add<LevelHudClosedEvent>(this, &InputBridge::OnMenuClosed);
    // Touches stay off until the first OnUpdate has looked at the state of the level.
    input->SetActive(false);
}

// The board can be touched whenever the level's input state allows it, like the usual boards.
void InputBridge::OnUpdate() {
    const Norvex::ServiceRef<MatchGame::IInputControllerService> controllers;
    // Without the service the level doesn't count as being in play, and the board can't be
    // touched.
    const bool isInPlay = controllers && controllers->InputController().InputState() != InputState::DISABLED;
    input->SetActive(isInPlay && !isMenuOpen && !IsPlayPaused());
}

void LevelEndDispatcher::Win() { StartRoutine(WinInSight()); }

Routine LevelEndDispatcher::WinInSight() {
    // Waits a frame, because what breaks together with the last goal still counts.
    co_await NextFrame();
    const Norvex::ServiceRef<Norvex::IPopupService> popups;
    // A popup that is still showing holds the win back. The lambda refers to a local of this
    // routine, which lives on while the routine waits. Without a popup service the wait ends at
    // once.
    co_await WaitUntil([&popups] { return !popups || !popups->Showing(); });
    Services::Event()->Dispatch<WinLevel>();
}

static bool IsPetAtWork() {
    const Norvex::ServiceRef<IPowerManagerService> powers;
    // Each step may be absent, and then no pet is at work.
    const BoardPowers::IPowerManager *manager = powers ? powers->Manager() : nullptr;
    const auto *state = manager ? manager->Modules().GetModule<BoardPowers::GameStateModule>() : nullptr;
    return state && state->IsPowerActive();
}

// Whether the player aims a tool, or is in the shop for one.
static bool IsToolAtHand() {
    const Norvex::ServiceRef<MatchGame::IInputControllerService> controllers;
    // Without the service the state counts as SWAP, so a missing service doesn't hold up the loss.
    const int32_t state = controllers ? controllers->InputController().InputState() : InputState::SWAP;
    // The test relies on the order of the states: those from PASTRY_BAG upwards count as tools. A
    // new state with a higher number would hold up the loss too.
    return state == InputState::DISABLED || state >= InputState::PASTRY_BAG;
}

void LevelEndDispatcher::Lose() {
    // The loss waits while a pet, a tool or a pause holds it up, and then for one more check: a tool that was bought is
    // ready only a moment after the shop has closed.
    const bool wasHeldUpBefore = std::exchange(wasHeldUp, IsPetAtWork() || IsToolAtHand() || IsPlayPaused());
    // The exchange gives the result of the last check and stores the new one, so the loss needs
    // two free checks in a row. Held up, free, free: the first check stores true, the second still
    // finds that true and asks the detector again, and the third finds false twice and goes on.
    // Without a detector nobody would ask again, so the level is lost at once.
    if (lossDetector && (wasHeldUp || wasHeldUpBefore))
        return lossDetector->OnMoved(0);
    Services::Event()->Dispatch<LoseLevelFlow>();
}

}
