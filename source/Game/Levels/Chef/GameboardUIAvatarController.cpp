/*
 * Translates level events and board commands into animator triggers. OnCreated turns the
 * designers' rows into a lookup table, and OnAppInitialized subscribes to the events that matter
 * across levels. OnLevelLoadComplete switches the animator on and subscribes to combos and
 * cascades on the current board, and OnLevelUnloadComplete ends those two subscriptions. Reactions
 * go through SetEventTypeAnimatorTrigger, which also stores the mood that
 * OnGameboardAvatarPreviousIdleEvent returns to afterwards.
 */
#include "Game/Levels/Chef/GameboardUIAvatarController.h"

#include "Game/Events/BoosterEvents.h"
#include "Game/Events/HudEvents.h"
#include "Game/Events/MoveEvents.h"
#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Mechanics/Matching/MatchCombos.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;

// Null if there is no level or the level has no current board, so callers check the result before
// they use it.
BoardController *GameboardUIAvatarController::Board() {
    IBoardController *level = Norvex::ServiceRef<ILevelManager>()->GetBoardController();
    return level ? level->CurrentBoard() : nullptr;
}

void GameboardUIAvatarController::OnCreated() {
    // try_emplace keeps an entry that already exists, which is why the first of two rows for the
    // same reaction wins.
    for (const EventTypeAnimData &row : eventTypeAnimDatas)
        eventTypeAnimDataDict.try_emplace(row.EventType, AnimData{row.AnimTrigger, row.IdleStateTitle});
    Norvex::RootProjectContext::OnAppInitialized().Add(Delegate(this, &GameboardUIAvatarController::OnAppInitialized));
}

// For events whose contents don't matter: the handler captures the reaction and ignores the event
// itself. Events that need more than a trigger have a method of their own.
template <typename Event>
void GameboardUIAvatarController::ReactTo(EventType reaction) {
    Services::Event()->AddEventHandler<Event>(
        Action(this, [this, reaction] { SetEventTypeAnimatorTrigger(reaction); }));
}

void GameboardUIAvatarController::OnAppInitialized() {
    // The animator stays off until a level has loaded.
    animator->SetEnabled(false);
    using Self = GameboardUIAvatarController;
    const auto events = Services::Event();
    events->AddEventHandler<LevelLoadComplete>(this, &Self::OnLevelLoadComplete);
    events->AddEventHandler<LevelMoveConsume>(this, &Self::OnLevelMoveConsume);
    events->AddEventHandler<LevelPreWinEvent>(this, &Self::OnLevelPreWin);
    events->AddEventHandler<LevelUnloadComplete>(this, &Self::OnLevelUnloadComplete);
    events->AddEventHandler<GameboardAvatarPreviousIdleEvent>(this, &Self::OnGameboardAvatarPreviousIdleEvent);
    ReactTo<AddBoosterToBoard>(EventType::AddBoosterToBoard);
    ReactTo<DesperateBuyKeepPlaying>(EventType::DesperateBuyKeepPlaying);
    // Winning, losing and quitting share one reaction, as the chef leaves in all three cases. The
    // joy about a win comes earlier, from OnLevelPreWin.
    ReactTo<LevelWinEvent>(EventType::LeaveLevel);
    ReactTo<LevelLoseEvent>(EventType::LeaveLevel);
    ReactTo<LevelQuitEvent>(EventType::LeaveLevel);
    ReactTo<EventInLevelTimerShownEvent>(EventType::EventTimerSlideIn);
    ReactTo<EventInLevelTimerRemovedEvent>(EventType::EventTimerSlideOut);
}

// --- Animations ---

void GameboardUIAvatarController::SetEventTypeAnimatorTrigger(EventType eventType) {
    const auto found = eventTypeAnimDataDict.find(eventType);
    if (found == eventTypeAnimDataDict.end())
        return;
    animator->SetTrigger(found->second.AnimHash);
    // A reaction with Table_React keeps the stored mood. If GoalsWorried has set Table_Nervous and
    // a combo with Table_React follows, the chef is still nervous when the combo's animation is
    // over.
    if (found->second.IdleStateTitle != IdleStateTitle::Table_React)
        previousIdleStateTitle = found->second.IdleStateTitle;
}

// Clears the triggers of all reactions in the table when a level is unloaded, so that one still
// waiting can't start its animation in the next level.
void GameboardUIAvatarController::ResetTriggers() {
    for (const auto &[reaction, data] : eventTypeAnimDataDict)
        animator->ResetTrigger(data.AnimHash);
}

void GameboardUIAvatarController::OnEnterAnimComplete() {
    Services::Event()->Dispatch<GameboardUIAvatarEntranceComplete>();
}

// Table_React, the value before any reaction has set a mood, falls through to the neutral idle,
// just as Table_Idle does.
void GameboardUIAvatarController::OnGameboardAvatarPreviousIdleEvent() {
    animator->SetTrigger(previousIdleStateTitle == IdleStateTitle::Table_Nervous   ? TABLE_NERVOUS_TRIGGER
                         : previousIdleStateTitle == IdleStateTitle::Table_Excited ? TABLE_EXCITED_TRIGGER
                                                                                   : TABLE_IDLE_TRIGGER);
}

// --- Level events ---

void GameboardUIAvatarController::OnLevelLoadComplete(LevelLoadComplete &event) {
    animator->SetEnabled(true);
    if (BoardController *board = Board()) {
        // OnLevelMoveConsume divides by this number, so it is read here, before the player's moves
        // lower it.
        initialMoveCount = board->GetCurrentMoveCount();
        board->Commands().Subscribe<MadeCombo>(Delegate(this, &GameboardUIAvatarController::OnMadeCombo));
        board->Commands().Subscribe<Cascade>(Delegate(this, &GameboardUIAvatarController::OnCascade));
    }

    // The difficulty is cast straight to EventType, so the four LevelStart values must stay first
    // in the enum and in the order of the difficulties. An indicator of 2 gives LevelStartExtreme,
    // while 4 would give Lose, which the range check keeps out.
    const auto greeting = EventType(event.difficultyIndicator);
    const bool hasGreeting = greeting >= EventType::LevelStartNormal && greeting <= EventType::LevelStartUltra;
    if (hasGreeting)
        SetEventTypeAnimatorTrigger(greeting);
    // Without a greeting the chef doesn't come in, so his entrance counts as complete.
    if (!hasGreeting || !eventTypeAnimDataDict.contains(greeting))
        OnEnterAnimComplete();
}

// Compares the share of goals left with the share of moves left. With 20 moves and 40 goals at the
// start, 12 moves (0.6) and 15 goals (0.375) left make him hopeful, while 8 moves (0.4) and 30
// goals (0.75) make him worried. This is repeated after each move for as long as it holds.
// LowMovesLeft gets its turn only if both shares are on the same side of one half: with 5 of 20
// moves left, fewer than half of the goals must remain.
void GameboardUIAvatarController::OnLevelMoveConsume(LevelMoveConsume &event) {
    BoardController *board = Board();
    if (!board)
        return;
    const int32_t goalsLeft = board->GetSimulator().GetBlockGoalSet()->TotalGoalCount();
    // Both operands are converted first, since a division of integers would round a share below 1
    // down to 0.
    const float goalShare = float(goalsLeft) / float(Norvex::ServiceRef<ILevelManager>()->GameStartGoalCount());
    const float moveShare = float(event.value) / float(initialMoveCount);
    if (goalShare < HALF && moveShare >= HALF)
        SetEventTypeAnimatorTrigger(EventType::GoalsHopeful);
    else if (goalShare >= HALF && moveShare < HALF)
        SetEventTypeAnimatorTrigger(EventType::GoalsWorried);
    else if (event.value == LOW_MOVES_LEFT)
        SetEventTypeAnimatorTrigger(EventType::LowMovesLeft);
}

void GameboardUIAvatarController::OnMadeCombo(MadeCombo &command) {
    // The names are joined without a separator and compared with the configured text. The order of
    // the blocks doesn't matter for two rainbows, since both have the same name.
    const bool isRainbows = command.combo->block1->Name() + command.combo->block0->Name() == rainbowRainbowCombo;
    SetEventTypeAnimatorTrigger(isRainbows ? EventType::RainbowRainbowCombo : EventType::NormalCombo);
}

void GameboardUIAvatarController::OnCascade(Cascade &command) {
    // Tests for equality, so a long chain sets the trigger once. With the default of 3, counts of
    // 4 and 5 do nothing more.
    if (command.cascadesCount == cascadeCountReq)
        SetEventTypeAnimatorTrigger(EventType::MultiCascade);
}

void GameboardUIAvatarController::OnLevelPreWin() {
    // Set before the reaction, so the chef stays excited even if the row for Win is missing or has
    // Table_React. A row with another mood replaces this one.
    previousIdleStateTitle = IdleStateTitle::Table_Excited;
    SetEventTypeAnimatorTrigger(EventType::Win);
}

void GameboardUIAvatarController::OnLevelUnloadComplete() {
    ResetTriggers();
    if (BoardController *board = Board()) {
        board->Commands().Unsubscribe<MadeCombo>(Delegate(this, &GameboardUIAvatarController::OnMadeCombo));
        board->Commands().Unsubscribe<Cascade>(Delegate(this, &GameboardUIAvatarController::OnCascade));
    }
    initialMoveCount = 0;
}

void GameboardUIAvatarController::EventTypeAnimData::Describe(TypeDescription<EventTypeAnimData> type) {
    type.Fields<&EventTypeAnimData::EventType, &EventTypeAnimData::AnimTrigger, &EventTypeAnimData::IdleStateTitle>();
}
void GameboardUIAvatarController::Describe(TypeDescription<GameboardUIAvatarController> type) {
    using Self = GameboardUIAvatarController;
    // The fields are the settings that designers fill in; the table, the move count and the mood
    // are left out because they are built up while the game runs. The two methods are listed so
    // that animation clips can call them.
    type.Base<Component>()
        .Fields<&Self::animator, &Self::eventTypeAnimDatas, &Self::cascadeCountReq, &Self::rainbowRainbowCombo>()
        .Methods<&Self::OnEnterAnimComplete, &Self::OnGameboardAvatarPreviousIdleEvent>();
}
DESCRIBED_TYPE(GameboardUIAvatarController, "Tarrowby.GameboardUIAvatarController")

using ChefReaction = GameboardUIAvatarController::EventType;
// Repeats the enum from the header by hand, so a value added there needs an entry here as well.
DESCRIBED_ENUM(ChefReaction, "Tarrowby.GameboardUIAvatarController.EventType",
               {"LevelStartNormal", ChefReaction::LevelStartNormal}, {"LevelStartHard", ChefReaction::LevelStartHard},
               {"LevelStartExtreme", ChefReaction::LevelStartExtreme},
               {"LevelStartUltra", ChefReaction::LevelStartUltra}, {"Lose", ChefReaction::Lose},
               {"Win", ChefReaction::Win}, {"GoalsHopeful", ChefReaction::GoalsHopeful},
               {"GoalsWorried", ChefReaction::GoalsWorried}, {"LowMovesLeft", ChefReaction::LowMovesLeft},
               {"DesperateBuyKeepPlaying", ChefReaction::DesperateBuyKeepPlaying},
               {"RainbowRainbowCombo", ChefReaction::RainbowRainbowCombo}, {"NormalCombo", ChefReaction::NormalCombo},
               {"MultiCascade", ChefReaction::MultiCascade}, {"AddBoosterToBoard", ChefReaction::AddBoosterToBoard},
               {"LeaveLevel", ChefReaction::LeaveLevel}, {"EventTimerSlideIn", ChefReaction::EventTimerSlideIn},
               {"EventTimerSlideOut", ChefReaction::EventTimerSlideOut})
using ChefMood = GameboardUIAvatarController::IdleStateTitle;
DESCRIBED_ENUM(ChefMood, "Tarrowby.GameboardUIAvatarController.IdleStateTitle", {"Table_React", ChefMood::Table_React},
               {"Table_Idle", ChefMood::Table_Idle}, {"Table_Excited", ChefMood::Table_Excited},
               {"Table_Nervous", ChefMood::Table_Nervous})

}
