/*
 * Runs a row of timed tasks: each win that counts raises the score, and a task is won when the
 * score reaches the goal, or lost when its window has run out. Score and start time are kept in
 * the event's state data, while the flags for level and popup are plain members.
 * OnLevelLoadComplete decides whether a win will count, and OnLevelPreWin relies on that answer.
 * The sum that tells how many tasks are at stake is also the one that OnPrepareForNextTask
 * subtracts after a loss.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2GemModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/Events/MapEvents.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Rewards/Tables/NestedPayoutUtil.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/UI/Views/View.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

// --- Lifecycle ---

void TreasureHuntV2GemModel::Initialize(UserEvent userEvent) {
    Base::Initialize(std::move(userEvent));
    // A hunt that is already in progress gets its checker here; one that is activated later gets
    // it in OnActivate.
    if (GemUserEvent()->State >= GemUserEventState::InProgress)
        CheckTermination();
    WhenTimeIsKnown(Delegate(this, &TreasureHuntV2GemModel::SettleGoalWindow));
}

void TreasureHuntV2GemModel::Refresh() {
    Base::Refresh();
    // The goal can also be reached by adding up the wins of two devices. OnLevelPreWin hasn't begun the next run then,
    // so it begins here.
    if (CurrentState() == PlayerFacingStates::CLAIM && GetStateData<bool>(PLAYED, false))
        BeginRun(*this);
}

void TreasureHuntV2GemModel::OnActivate() {
    Base::OnActivate();
    ResetEvent();
    CheckTermination();
}

void TreasureHuntV2GemModel::CheckTermination() {
    TerminationChecker = std::make_unique<GemTerminationControl>(*this);
    TerminationChecker->CheckTermination();
}

void TreasureHuntV2GemModel::ResetEventState() {
    Base::ResetEventState();
    ResetTaskState();
}

void TreasureHuntV2GemModel::ResetTaskState() {
    // Changes even if the task index doesn't, as when a loss of 0 tasks begins the same task
    // again.
    ++resetIndex;
    SetScore(0);
    SetCurrentTaskStartTime(0);
    RefreshMapMarker();
}

// If a loss has ended the hunt, the completed event stays until its time is over.
void TreasureHuntV2GemModel::CleanupCompletedState() {
    if (EndsWithLoss() && TimeLeft() > 0)
        return TypedLogger().Info("TreasureHuntV2GemModel do nothing in CleanupCompletedState since TimeLeft is > 0");
    Base::CleanupCompletedState();
}

void TreasureHuntV2GemModel::AddEventListeners() {
    Base::AddEventListeners();
    handlers.Add<MatchGame::LevelLoadComplete>(this, &TreasureHuntV2GemModel::OnLevelLoadComplete);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &TreasureHuntV2GemModel::OnLevelPreWin);
}

// From here on a won chest counts as seen, so CanShowForLevel no longer marks it on the map.
void TreasureHuntV2GemModel::PopupShown() {
    Base::PopupShown();
    showClaimPopup = false;
}

// --- The tasks ---

int32_t TreasureHuntV2GemModel::ChestIndexFromTaskIndex(int32_t taskIndex) const {
    return TaskData<int32_t>(Existing(taskIndex), "chestIndex", 0);
}

RewardModels TreasureHuntV2GemModel::TaskRewards(int32_t taskIndex, bool won, bool expandRewards) const {
    const auto task = won ? TaskDataObject(Existing(taskIndex)) : std::nullopt;
    if (!task)
        return {};
    const RewardModels rewards = task->Rewards();
    // The seed takes the index as it was given, not the limited one: with 5 tasks, indices 4 and 6
    // read the same rewards, but are seeded with "4" and "6".
    return expandRewards ? NestedPayoutUtil::ExpandRewards(rewards, RewardSeed({ToText(taskIndex)})) : rewards;
}

// Doesn't look at the time: a player who has won enough levels has not lost.
bool TreasureHuntV2GemModel::TaskWonInternal() const { return TaskSequencer.TaskStarted() && Score() >= Goal(); }
// Can hold together with TaskWonInternal, once the window of a won task has run out. A reset task
// has the start time 0, so TaskStarted must be asked first.
bool TreasureHuntV2GemModel::TaskLostInternal() const {
    return TaskSequencer.TaskStarted() && GoalWindowTimeLeft() < 1;
}

void TreasureHuntV2GemModel::OnStartTask() {
    SetStartingRound(TotalRoundsPlayed());
    StartGoalWindow();
    // The main popup takes this flag right after it has started the task, and then shows the new
    // chest on the map.
    showStartTaskAnimation = true;
    RefreshMapMarker();
    TrackActivation();
}

// Stores two values that belong together: the start by the cached clock, and the mark from
// windowStart that SettleGoalWindow needs to correct this start later.
void TreasureHuntV2GemModel::StartGoalWindow() {
    SetCurrentTaskStartTime(TimeFormat::NowCached());
    SetStateData(EarlyStart::STARTED_AFTER, windowStart.Begin());
}
void TreasureHuntV2GemModel::SettleGoalWindow(TimeSpan ahead) {
    const int64_t start = CurrentTaskStartTime();
    const int64_t settled = windowStart.Settled(start, GetStateData<int64_t>(EarlyStart::STARTED_AFTER, 0), ahead);
    if (settled != start)
        SetCurrentTaskStartTime(settled);
}

// Start and duration are in seconds, TimeLeft and the result in milliseconds. A window can't
// outlast the event: with 600 seconds left for the task but 90,000 ms for the event, the result is
// 90,000. It is never negative.
int64_t TreasureHuntV2GemModel::GoalWindowTimeLeft() const {
    const int64_t seconds = SecondsLeft(CurrentTaskStartTime() + TaskDuration());
    return std::max<int64_t>(0, std::min(seconds * 1000, TimeLeft()));
}

ISmallGame::Standing TreasureHuntV2GemModel::CurrentStanding() const {
    // A completed event has no next prize, unless its last chest is won and still waits to be
    // claimed.
    const bool isOver = EventComplete() && TaskState() != EventTaskState::Won;
    return {.Held = Format("{0}/{1}", std::min(Score(), Goal()), Goal()),
            .PerWin = IsUnderWay() ? 1 : 0,
            .NextPrize = isOver ? RewardModels() : RewardsFromTaskIndex(TaskIndex())};
}

// --- Levels ---

bool TreasureHuntV2GemModel::IsUnderWay() const {
    return TaskState() == EventTaskState::InProgress && !EventComplete();
}
bool TreasureHuntV2GemModel::CanMakeProgressOnLevelWin() const {
    return IsUnderWay() && Base::CanMakeProgressOnLevelWin();
}
bool TreasureHuntV2GemModel::WillLoseProgressOnLoss() const { return CanMakeProgressOnLevelWin(); }

void TreasureHuntV2GemModel::OnLevelLoadComplete() {
    hasProgressed = false;
    // Fixed when the level is loaded, so a win still raises the score if the window runs out
    // during the level.
    canMakeProgressThisLevel = CanMakeProgressOnLevelWin();
}

void TreasureHuntV2GemModel::OnLevelPreWin() {
    if (!canMakeProgressThisLevel)
        return;
    hasProgressed = true;
    SetScore(Score() + 1);
    // Asked after the score was raised, so that this win is included: with a goal of 3, the step
    // from 2 to 3 gets past this line.
    if (TaskState() != EventTaskState::Won)
        return;
    showClaimPopup = true;
    BeginRun(*this);
}

bool TreasureHuntV2GemModel::IsGoalCompletable() const {
    // After the window's end only a level that brings the last missing win can help; before it,
    // any level that counts will do.
    return GoalWindowTimeLeft() < 1 ? CanCompleteGoalInLevelAfterExpiration() : canMakeProgressThisLevel;
}

bool TreasureHuntV2GemModel::ShouldShowLossAversion() const {
    switch (LossAversionTrigger()) {
    case Settings::LossAversionTriggerMode::Goal:
        return LevelsLeft() <= LossAversionGoalTrigger();
    case Settings::LossAversionTriggerMode::Progress:
        // Without the conversion, 3 of 5 wins would divide to 0 instead of 0.6, and the trigger
        // would hardly ever be reached.
        return double(Score()) / double(Goal()) >= LossAversionProgressTrigger();
    default:
        return true;
    }
}

// --- Losses ---

void TreasureHuntV2GemModel::OnPrepareForNextTask(bool won) {
    if (!won) {
        const std::string loss = StreakLossType();
        SetTaskIndex(TaskIndex() - CalculatedStreakLossAmount());
        // Only a LOSE_X loss of 0 tasks keeps the count of repetitions, since the player then
        // stays at the repeated task.
        if ((loss != Settings::LOSE_X || StreakLossAmount() != 0) && FinalTaskCompletedCount() != 0)
            SetFinalTaskCompletedCount(0);
        if (loss == Settings::END_EVENT) {
            TerminateEvent();
            GemUserEvent()->State = GemUserEventState::Completed;
            UpdateUserEvent();
        }
    }
    ResetTaskState();
}

// Walks back while the chest stays the same: with the chest indices 0, 0, 1, 1, 1, task 4 leads to
// 2. Without tasks, Existing returns -1, which the last line turns into 0.
int32_t TreasureHuntV2GemModel::ChestTierStart(int32_t taskIndex) const {
    int32_t first = Existing(taskIndex);
    const int32_t chest = ChestIndexFromTaskIndex(first);
    while (first > 0 && ChestIndexFromTaskIndex(first - 1) == chest)
        --first;
    return std::max(first, 0);
}

int32_t TreasureHuntV2GemModel::CalculatedStreakLossAmount() const {
    const std::string loss = StreakLossType();
    // With the chest indices 0, 0, 1, 1, 1 and task 4, LOSE_CHEST_TIER costs 4 - 2 = 2 tasks. All
    // types but these two cost the whole index, which leads back to task 0.
    return loss == Settings::LOSE_X            ? StreakLossAmount()
           : loss == Settings::LOSE_CHEST_TIER ? TaskIndex() - ChestTierStart(TaskIndex())
                                               : TaskIndex();
}

bool TreasureHuntV2GemModel::WillLoseStreakProgress() const {
    // Without a win in the very first task there is nothing to lose, unless the loss ends the
    // event; CanStreakRepair then offers nothing.
    return Score() != 0 || CalculatedStreakLossAmount() != 0 || EndsWithLoss();
}

bool TreasureHuntV2GemModel::CanStreakRepair() const {
    return StreakRepairEnabled() && TimeLeft() >= StreakRepairMinTimeLeftMs() && WillLoseStreakProgress();
}

void TreasureHuntV2GemModel::OnStreakRepair() {
    StartGoalWindow();
    RaiseStateChanged();
    RefreshMapMarker();
}

// --- Times ---

static bool IsCountedDown(PlayerFacingStates state) {
    return state == PlayerFacingStates::START || state == PlayerFacingStates::PROGRESS;
}

bool TreasureHuntV2GemModel::IsOnLowTime() const {
    return Base::IsOnLowTime() || (TaskState() == EventTaskState::InProgress &&
                                   ILowTimeProvider::IsOnLowTime(GoalWindowTimeLeft(), TaskDuration() * 1000));
}
std::string TreasureHuntV2GemModel::TimerText() const {
    return EventComplete() ? ToUpper(Services::Translation()->Translate("Badge_end")) : Base::TimerText();
}
Color TreasureHuntV2GemModel::TimerColor() const {
    // Asks the base class, so a short task window doesn't change the colour of the event's timer;
    // TaskTimerColor covers both.
    return StandardizedTimer::TimerColor(IsCountedDown(CurrentState()) && Base::IsOnLowTime());
}
Color TreasureHuntV2GemModel::TaskTimerColor() const {
    return StandardizedTimer::TimerColor(IsCountedDown(CurrentState()) && IsOnLowTime());
}
std::string TreasureHuntV2GemModel::DurationText() const {
    // A task of two hours shows only 30 minutes if the event ends by then.
    return StandardizedTimer::TimerText(std::min(TaskDuration() * 1000, TimeLeft()));
}

// --- The map ---

int32_t TreasureHuntV2GemModel::TargetLevelId() const {
    // With level 100 unlocked and 3 wins to go, this is 103, the level that the player has reached
    // after the last of these wins.
    return levelProgressionManager->UnlockedLevel() + LevelsLeft();
}

bool TreasureHuntV2GemModel::CanShowForLevel(int32_t level, bool allowCurrent) const {
    if (!IsActive() || EventComplete() || level != TargetLevelId())
        return false;
    if (TaskState() == EventTaskState::InProgress)
        return allowCurrent || level != levelProgressionManager->UnlockedLevel();
    return TaskState() == EventTaskState::Won && showClaimPopup;
}

View *TreasureHuntV2GemModel::MapView() const { return mapViewTemplate.Get(); }

void TreasureHuntV2GemModel::RefreshMapMarker() const {
    // Runs in the middle of other steps, such as OnStartTask before TrackActivation. An exception
    // that got out of here would skip the rest of them.
    try {
        Services::Event()->Dispatch<MapProgressionRefresh>();
    } catch (...) {
        CaughtExceptionLogger::Error<TreasureHuntV2GemModel>();
    }
}

// --- For testers ---

void TreasureHuntV2GemModel::DebugSetScore(int32_t score) {
    SetScore(std::clamp(score, 0, std::max(0, Goal())));
    // Raised twice, since the badge takes over only one change at a time.
    RaiseStateChanged();
    RaiseStateChanged();
}
void TreasureHuntV2GemModel::DebugSetTaskTimeLeft(int64_t seconds) {
    // With a duration of 3600 and 60 seconds wanted, the start moves to 3540 seconds ago. The
    // limit keeps it from lying in the future.
    SetCurrentTaskStartTime(TimeFormat::NowCached() + std::min(seconds, TaskDuration()) - TaskDuration());
    RaiseStateChanged();
}
void TreasureHuntV2GemModel::DebugResetTask() {
    ResetTaskState();
    StartTask();
    RaiseStateChanged();
}

void TreasureHuntV2GemModel::Describe(TypeDescription<TreasureHuntV2GemModel> type) {
    // The getters read "goal", "duration", "streakRepairCost" and "chestIndex" from a task by
    // these very names and types, so both places must change together.
    type.Base<BaseStandardizedGemModel>().Fields<&TreasureHuntV2GemModel::mapViewTemplate>().Mark(
        EventSettings()
            .Has<List>("tasks", EventSettings()
                                    .Has<int32_t>("goal", "streakRepairCost", "chestIndex")
                                    .Has<int64_t>("duration")
                                    .Has<List>("rewards"))
            .Has<bool>("finalTaskRepeat", "streakRepairEnabled", "inLevelTimerEnabled", "dbBannerEnabled",
                       "lossAversionEnabled")
            .Has<std::string>("streakLossType")
            .Has<int32_t>("streakLossAmount", "inLevelTimerMaxLevelsLeft", "inLevelTimerMinTier",
                          "lossAversionGoalTrigger", "lossAversionTriggerMode")
            .Has<int64_t>("streakRepairMinTimeLeftMs", "inLevelTimerMaxTimeLeftMs")
            .Has<double>("lossAversionProgressTrigger"));
}
DESCRIBED_TYPE(TreasureHuntV2GemModel, "Tarrowby.TreasureHuntV2GemModel")

}
