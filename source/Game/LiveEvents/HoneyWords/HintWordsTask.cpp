/*
 * Runs one day of the word game on the saved state: won levels become guesses, guesses go to the
 * round control, and the day's phase is worked out afresh from state and clock at each call. The
 * helper classes hold a reference to the task and ask it for time, tries and the current round, so
 * a day's end depends on the last chance, and the last chance on the round. Initialize() must load
 * the round before those answers mean anything. A later day replaces the present one in
 * OnLoadWorld(), once IsTaskTerminated() allows it.
 */
#include "Game/LiveEvents/HoneyWords/HintWordsTask.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/HoneyWords/HintWordsQuestModel.h"
#include "Game/Player/FreshState.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Format.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;
using enum PlayerFacingStates;

// --- Won levels ---

void HintWordsMatchListeners::OnLevelPreWin() {
    // The start comes before the state is read, so that the win that begins the day can itself
    // count. CurrentState() is START, not PROGRESS, for as long as TaskPendingStart is set.
    if (task.WillStartEvent())
        task.StartTask();
    if (task.CurrentState() == PROGRESS && InternalCanMakeProgressOnLevelWin())
        ProcessWin();
}

void HintWordsMatchListeners::ProcessWin() {
    const HintWordsQuestModel &model = task.Model();
    // The amount is the one noted for this attempt, not the one of a bonus that may have begun or
    // ended since. Without an activated bonus a win brings one guess.
    task.AddTries(model.BonusActivatedForCurrentAttempt() ? model.CurrentAttemptGuessAmount() : 1);
}

bool HintWordsMatchListeners::CanMakeProgressOnLevelWin() const {
    return (task.WillStartEvent() || task.CurrentState() == PROGRESS) && InternalCanMakeProgressOnLevelWin();
}

// With OnlyProgressOnFirstWin, only the first attempt at a level counts. While it is played, Attempts() is already 1.
bool HintWordsMatchListeners::InternalCanMakeProgressOnLevelWin() const {
    // Both tests are needed: during a last chance the day isn't over, yet its time is up, and wins
    // must bring no more guesses.
    if (task.IsTaskOver() || task.TaskTimeLeftInSeconds() < 1)
        return false;
    if (task.Config().OnlyProgressOnFirstWin()) {
        const ServiceRef<ILevelDataPayload> level;
        const auto *progression = ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
        if (progression->Levels()[level->CurrentLevel()].Attempts() > 1)
            return false;
    }
    return task.BaseQuestCanMakeProgressOnLevelWin();
}

// --- The last chance ---

bool HintWordsLastChance::InternalHasLastChanceRequirements() const {
    const RoundInfo *const round = task.CurrentRoundInfo();
    if (!round)
        return false;
    const int32_t tries = task.TryAmount(), missing = int32_t(round->FindControl->MissingLettersToFind.size());
    // Set whether or not time is left. With 3 letters missing, 2 tries are leftovers that can't
    // finish the word, while 3 tries give a last chance as soon as the time is up.
    hasLeftoverTries = tries > 0 && tries < missing;
    return task.TaskTimeLeftInSeconds() <= 0 && !task.HasCompletedAllWords() && tries >= missing;
}

bool HintWordsLastChance::HasLastChance() const {
    return !task.LastChanceTried() && InternalHasLastChanceRequirements();
}

// --- The guide ---

void HintWordsFtue::FlagUpFtue() { task.State().TaskPendingDisplayFtue = true; }
bool HintWordsFtue::ShouldDisplayFtue() const { return task.State().TaskPendingDisplayFtue; }

void HintWordsFtue::DisplayedFtue() {
    task.State().TaskPendingDisplayFtue = false;
    // A player without guesses gets one, so that the guide can be followed by a try. Those who
    // already have some get nothing extra.
    if (task.TryAmount() < 1)
        task.IncrementTryAmount();
    task.State().MarkTutorial(true);
}

// --- The end of a day ---

bool HintWordsTerminationRequirementsCheckerInfo::IsEventActive() const { return task.Model().IsActive(); }
bool HintWordsTerminationRequirementsCheckerInfo::IsEventOver() const { return task.IsTaskOver(); }
// In milliseconds, though both sources are in seconds. A player who found all words early is
// counted from that moment, not from the scheduled end.
int64_t HintWordsTerminationRequirementsCheckerInfo::EventOverTimestampMs() const {
    return 1000 * (task.HasCompletedAllWords() ? task.TaskCompletedAllWordsTimeStampInSeconds()
                                               : task.CurrentTaskEndTimeInSeconds());
}
int32_t HintWordsTerminationRequirementsCheckerInfo::SettingsLevelsToTerminate() const {
    return task.Model().LevelsToTerminate();
}
int64_t HintWordsTerminationRequirementsCheckerInfo::SettingsTimeToTerminateInPlay() const {
    return task.Model().TimeToTerminateInPlay();
}
int64_t HintWordsTerminationRequirementsCheckerInfo::SettingsTimeToTerminateMax() const {
    return task.Model().TimeToTerminateMax();
}
int32_t HintWordsTerminationRequirementsCheckerInfo::PersistedLevelsPlayedAfterEventOver() const {
    return task.Model().TerminateLevelsPlayed();
}
void HintWordsTerminationRequirementsCheckerInfo::SetPersistedLevelsPlayedAfterEventOver(int32_t value) {
    task.Model().SetTerminateLevelsPlayed(value);
}

// The flag has to go with the counters, or the next day would count as terminated as soon as it
// was over, even with its end still to be shown.
void HintWordsTaskTermination::Reset() {
    info.Reset();
    terminationRequirementsMet = false;
}

// --- Days and words ---

HintWordsTask::GuessRewardContext::GuessRewardContext(const HintWordsQuestModel &model)
    : EventPrizeSource(model.TrackingEventId() + "_" + model.TrackingSubEventId(),
                       {{"timed_bonus_active", model.BonusActivated() ? "1" : "0"}}, model.DisplayName()) {}

HintWordsTask::HintWordsTask(HintWordsQuestModel &model, const HintWordsQuestModelConfigData &config,
                             HintWordsQuestModelStateData &state,
                             Delegate<bool()> baseQuestCanMakeProgressOnLevelWinHandler, bool isTryingLastChance)
    : model(model), config(config), state(state),
      baseQuestCanMakeProgressOnLevelWinHandler(std::move(baseQuestCanMakeProgressOnLevelWinHandler)),
      isTryingLastChance(isTryingLastChance) {}

std::string HintWordsTask::Id() const { return model.Id(); }

void HintWordsTask::Initialize() {
    roundControl.LoadRoundFromState();
    termination.Refresh();
}

// Moves the saved state to another day. The index is written before the round is loaded, since
// CurrentTaskData() picks the words by it. The last two calls restore the values these fields have
// in a new model.
void HintWordsTask::PrepareNewTask(int32_t newTaskIndex) {
    if (newTaskIndex > 0 && state.HasBuiltFtue())
        SetFtueCompleted();
    state.ResetTask();
    isTryingLastChance = false;
    state.TaskIndex = newTaskIndex;
    roundControl.LoadRoundFromState();
    termination.Reset();
    model.SetLastTryAmountTracked(-1);
    model.SetLastAnimatedTryAmount(0);
}

void HintWordsTask::OnLoadWorld() {
    termination.Refresh();
    // Waits for the servers' time, as a wrong clock would bring another day's words, and for the newest state, as the
    // player may have begun these words on another device.
    const std::optional<int32_t> present =
        ServersTime::IsKnown() && IsStateFresh() ? CheckTaskBasedOnTime() : std::nullopt;
    // A day whose end is still to be shown stays until then, or until the termination limits are
    // met. Outside the schedule there is no present day, and the old one remains.
    if (present && *present != TaskIndex() && IsTaskTerminated())
        PrepareNewTask(*present);
}

void HintWordsTask::CheckFtueSettings() {
    if (state.HasBuiltFtue() && (!state.TaskHasRoundData || TaskIndex() >= 1))
        SetFtueCompleted();
}

void HintWordsTask::SetFtueCompleted() {
    if (!state.HasFtueCompleted)
        state.HasFtueCompleted = true;
}

const HintWordConfigTaskData &HintWordsTask::CurrentTaskData() const {
    // Static because a reference is returned. It stands in for an index below 0 or past the end of
    // the list.
    static const HintWordConfigTaskData none;
    const std::vector<HintWordConfigTaskData> &tasks = config.HintWordsConfigTaskDatas();
    return TaskIndex() >= 0 && size_t(TaskIndex()) < tasks.size() ? tasks[size_t(TaskIndex())] : none;
}

// With days of 5, 4 and 6 words, index 2 gives 9.
int32_t HintWordsTask::WordsBeforeTask() const {
    const std::vector<HintWordConfigTaskData> &tasks = config.HintWordsConfigTaskDatas();
    int32_t words = 0;
    for (size_t i = 0; i < tasks.size() && int32_t(i) < TaskIndex(); ++i)
        words += tasks[i].WordCount();
    return words;
}

int64_t HintWordsTask::StartTimeOf(int32_t taskIndex) const {
    // Days follow each other without gaps. With a start at 1,000,000 ms and days of 86,400 s, day
    // 2 starts at 1,000 + 172,800 = 173,800 s. The cast keeps the product in 64 bits.
    return config.TaskStartTimeMs() / 1000 + int64_t(taskIndex) * config.TaskDurationInSeconds();
}
int64_t HintWordsTask::TaskTimeLeftInSeconds() const {
    const int64_t end = CurrentTaskEndTimeInSeconds();
    // A day that was over by the servers' last time stays over, whatever the device's clock says.
    return LastHeardTime::MillisecondsLeft(end * 1000) < 0 ? -1 : SecondsLeft(end);
}

std::optional<int32_t> HintWordsTask::CheckTaskBasedOnTime() const {
    const int64_t now = TimeFormat::NowCached();
    // The start belongs to the day and the end to the next one, so no moment fits two days. Before
    // the first day and after the last, the result is empty.
    for (int32_t i = 0; i < config.NumberOfTasks(); ++i)
        if (now >= StartTimeOf(i) && now < StartTimeOf(i + 1))
            return i;
    return std::nullopt;
}

bool HintWordsTask::IsTaskOver() const {
    // Time left of exactly 0 doesn't end the day yet; only a negative value does, and then only
    // without a last chance.
    return HasCompletedAllWords() || (TaskTimeLeftInSeconds() < 0 && !lastChance.HasLastChance());
}
bool HintWordsTask::IsTaskTerminated() const {
    // An untouched day has no result to show, so it can be replaced at once. Otherwise the end
    // must have been shown, or the termination limits reached.
    return IsTaskOver() && (IsUntouched() || !state.TaskPendingEndDisplay || termination.TerminationRequirementsMet());
}
bool HintWordsTask::IsUntouched() const {
    const bool hasSeenNoWord = state.RoundIndex == 0 && state.PendingDisplayNewWordUnlocked;
    // A won guess makes the day touched, even if its first word was never shown.
    return state.TaskPendingStart || (hasSeenNoWord && state.TaskTriesAmount < 1);
}
PlayerFacingStates HintWordsTask::CurrentState() const {
    // The end is tested first, so a day that ran out before it was started is END, not START.
    return IsTaskOver() ? END : state.TaskPendingStart ? START : PROGRESS;
}

void HintWordsTask::TriedLastChance() {
    isTryingLastChance = true;
    TrackRoundStart();
}
void HintWordsTask::ClosedLastChance() {
    // Only closing writes the try to the saved state, and only if one was under way. Further calls
    // change nothing.
    if (std::exchange(isTryingLastChance, false))
        state.TaskTriedLastChance = true;
}

void HintWordsTask::AddTries(int32_t amount) {
    GuessRewardContext source(model);
    constexpr std::string_view won = "triesWon";
    const int32_t sum = model.GetStateData<int32_t>(won, 0) + amount;
    model.SetStateData(won, sum);
    // The running sum gives each payment its own id, as long as the amount is above 0: after 3
    // guesses won, a win of 2 pays as "guess-5".
    model.Pay(Format("guess-{0}", sum), {{"hint_word_guess", amount}}, -1, &source);
    if (const ServiceRef<IRewardFlowManager> flow; flow)
        flow->RemoveRewards(source);
}

bool HintWordsTask::TryLetter(char32_t letter) {
    const bool isRight = roundControl.TryLetter(letter);
    // The time is noted with the letter that completes the last word, as EventOverTimestampMs()
    // counts from it. Progress is tracked after the guess, right or wrong, so that the report sees
    // its result.
    if (isRight && HasCompletedAllWords())
        state.TaskCompletedAllWordsTimeStampInSeconds = TimeFormat::NowCached();
    model.TrackProgress();
    return isRight;
}

void HintWordsTask::TrackRoundStart() { model.TrackRoundStart(); }

}
