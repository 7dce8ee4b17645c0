/*
 * Runs the player's side of the race. The task index, the joined flag, the streak and the claimed
 * flag are kept as saved state, and whether the race is won, lost or in progress is worked out
 * from them and the rivals' scores when asked. StartEvent opens a race, level events change the
 * streak and then move the rivals, and ClaimRewards or EndTask closes it. Whether a level counts
 * is settled when it loads and acted on when it ends. Initialize rebuilds a running race from the
 * saved state, so a value that must outlive a restart has to go through SetStateData.
 */
#include "Game/LiveEvents/DadavUvori/DadavUvoriQuestModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/Levels/Rounds/LevelLifeCycleManager.h"
#include "Game/Levels/Rounds/RoundInProgressComponent.h"
#include "Game/Player/Runs.h"
#include "Game/Themes/EventThemeData.h"
#include "Game/Themes/IThemeService.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Time.h"

namespace Tarrowby {

using namespace Norvex;
using enum PlayerFacingStates;

// --- Life cycle ---

void DadavUvoriQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                      QuestModelManager &questModelManager) {
    BaseStandardizedQuestModel::Initialize(id, questManager, questModelManager);
    TerminationChecker.reset();
    ResetUITrackingParameters();
    StreakEarnedThisSession = LastDisplayedStreakEarnedThisSession = 0;
    AutoShowRewardTooltip = canMakeProgressThisLevel = false;
    if (DadavUvoriLeaderboardSimulator *rivals = Simulator())
        rivals->ResetLeaderboard(true);
    if (State() > QuestModelState::Available) {
        StartBotProfileSequence();
        TerminationChecker = std::make_unique<QuestTerminationControl>(*this);
    }
    if (TaskStarted()) {
        // The order matters. UpdateLeaderboard does nothing while there are no rivals, so they are
        // restored first. The scores are remembered last, after the time since the previous
        // session has been credited, so that GetPreviousScore doesn't give this catch-up as a
        // change.
        InitializeLeaderboard(false);
        UpdateLeaderboard(0);
        RefreshPreviousScores();
        // Moves the rivals as soon as the servers have told the time, since they stand still until then.
        ServersTime::BecameKnown().Add({this, [this](TimeSpan) { UpdateLeaderboard(); }});
    }
    // Comes after the rivals are restored, because the forced report lists their scores and the
    // player's rank.
    if (auto *round = GetComponent<RoundInProgressComponent>(); round && round->CheckProgressLoss()) {
        LoseStreak();
        TrackProgress(true);
    }
    SetLastCompletionTracked(Streak());
    if (TerminationChecker)
        TerminationChecker->CheckTermination();
}

void DadavUvoriQuestModel::Activate() {
    BaseStandardizedQuestModel::Activate();
    // Saved once per activation, because StartBotProfileSequence shuffles the faces with this seed
    // each time it runs and has to arrive at the same order.
    SetStateData("botProfileSeed", RaceSeed());
    ResetEvent();
    TerminationChecker = std::make_unique<QuestTerminationControl>(*this);
    TerminationChecker->CheckTermination();
}

// Goes back to the first task, not yet joined. The rivals are left alone here, since StartEvent
// draws new ones and overwrites their saved state.
void DadavUvoriQuestModel::ResetEvent() {
    SetStateData("task", 0);
    SetStateData("started", false);
    SetStreak(0);
    SetLastCompletionTracked(0);
    if (FinalRewardClaimed())
        SetStateData("finalRewardClaimed", false);
    ResetStandardizedState();
    SetActivationAutoPopReady(true);
    RaiseStateChanged();
}

void DadavUvoriQuestModel::AddEventListeners() {
    BaseStandardizedQuestModel::AddEventListeners();
    if (auto *round = GetComponent<RoundInProgressComponent>())
        round->SubscribeToProgressLoss(Delegate(this, &DadavUvoriQuestModel::CanMakeProgressOnLevelWin));
    const ServiceRef<LevelLifeCycleManager> levels;
    levels->OnLevelLoaded.Add(Delegate(this, &DadavUvoriQuestModel::OnLevelLoaded));
    levels->OnLevelWin.Add(Delegate(this, &DadavUvoriQuestModel::OnLevelPreWin));
    levels->OnLevelLose.Add(Delegate(this, &DadavUvoriQuestModel::OnLevelQuitOrLose));
}

void DadavUvoriQuestModel::RemoveEventListeners() {
    BaseStandardizedQuestModel::RemoveEventListeners();
    if (auto *round = GetComponent<RoundInProgressComponent>())
        round->UnsubscribeToProgressLoss();
    const ServiceRef<LevelLifeCycleManager> levels;
    // Each Remove names the same object and method as its Add in AddEventListeners, so a listener
    // added there needs its counterpart here.
    levels->OnLevelLoaded.Remove(Delegate(this, &DadavUvoriQuestModel::OnLevelLoaded));
    levels->OnLevelWin.Remove(Delegate(this, &DadavUvoriQuestModel::OnLevelPreWin));
    levels->OnLevelLose.Remove(Delegate(this, &DadavUvoriQuestModel::OnLevelQuitOrLose));
}

// --- Tasks ---

static Dictionary EntryOf(const List &list, int32_t index) {
    // Tests for a null list, then the range, then the type, so that a bad index gives null instead
    // of a failed access. With 3 entries, the indices -1 and 3 both give null.
    const bool isThere = list && index >= 0 && size_t(index) < list.Count() && list[size_t(index)].IsDictionary();
    return isThere ? list[size_t(index)].AsDictionary() : nullptr;
}
Dictionary DadavUvoriQuestModel::TaskAt(int32_t index) const { return EntryOf(Tasks(), index); }
Dictionary DadavUvoriQuestModel::BotConfigAt(int32_t index) const { return EntryOf(BotConfig(), index); }

int32_t DadavUvoriQuestModel::Goal() const {
    return UntypedDictionaryHelper::Get<int32_t>(CurrentTask(), "goal", defaultGoal);
}

RewardModels DadavUvoriQuestModel::TaskRewards(int32_t taskIndex) const {
    RewardModels rewards;
    // A task without a reward list gives an empty result. ClaimRewards then still closes the task,
    // but pays nothing and returns null.
    const auto listed = UntypedDictionaryHelper::Get<List>(TaskAt(taskIndex), "rewards", nullptr);
    for (size_t i = 0; listed && i < listed.Count(); ++i)
        rewards.emplace_back().FromObject(listed[i]);
    return rewards;
}

// --- How the race stands ---

// A player who reaches the goal wins his chest, even if a rival reaches it in the same level.
bool DadavUvoriQuestModel::TaskLost() const {
    // Rivals are compared in whole points: with a goal of 3, a rival at 2.9 counts as 2 and hasn't
    // won yet.
    return Streak() < Goal() &&
           std::ranges::any_of(
               LeaderboardBots(),
               [goal = Goal()](const DadavUvoriLeaderboardBot &bot) { return bot.CurrentScoreRoundedDown() >= goal; });
}

bool DadavUvoriQuestModel::IsTaskInProgress() const {
    // The saved index may lie beyond the configured tasks, and then no race is in progress. The
    // clock isn't asked here, so a caller that cares about the event's end must also test
    // EventComplete.
    const bool isTask = TaskIndex() >= 0 && TaskIndex() < NumTasks();
    return isTask && TaskStarted() && Streak() < Goal() && !TaskLost();
}

int32_t DadavUvoriQuestModel::GetPlayerLeaderboardRank() const {
    // Only rivals strictly ahead are counted. With a streak of 2 and rivals at 3.0, 2.4 and 1.0,
    // just the first is ahead, as 2.4 counts as 2, and the player's rank is 2.
    return 1 + int32_t(std::ranges::count_if(LeaderboardBots(), [this](const DadavUvoriLeaderboardBot &bot) {
               return bot.CurrentScoreRoundedDown() > Streak();
           }));
}

PlayerFacingStates DadavUvoriQuestModel::CurrentState() const {
    // Comes before the test for a won task, so a terminated event shows END even if a prize is
    // unclaimed. HasTerminationBlockers reports such a prize through the CLAIM state.
    if (State() == QuestModelState::Expired || IsTerminated())
        return END;
    // Running out of time doesn't cost the player a prize already won: the state stays CLAIM until
    // FinalRewardClaimed is set.
    if (EventComplete())
        return TaskWon() && !FinalRewardClaimed() ? CLAIM : END;
    if (IsTaskInProgress())
        return PROGRESS;
    if (!TaskStarted())
        return START;
    // Here the task was joined but is no longer in progress, so a streak below the goal means END,
    // which also covers a lost race.
    return Streak() >= Goal() ? CLAIM : END;
}

bool DadavUvoriQuestModel::MustPopOnDeactivate() const {
    if (!IsActive())
        return false;
    const PlayerFacingStates state = CurrentState();
    // The end popup depends on a flag that PopupShown clears. The claim popup doesn't, so after
    // the time has run out it is due until the prize is claimed.
    return (state == END && EventComplete() && PendingAutoPopOnEndState() && AutoPopupOnDeactivate()) ||
           (state == CLAIM && TimeLeft() < 1);
}

bool DadavUvoriQuestModel::HasUnseenResult() const {
    // IsTaskOver is false once the event is complete, so this covers only results between tasks.
    // The end of the event is handled by MustPopOnDeactivate.
    return IsActive() && IsTaskOver() && !GetStateData<bool>("resultShown", false);
}

void DadavUvoriQuestModel::PopupShown() {
    SetActivationAutoPopReady(false);
    // A popup opened during the race must not mark the result as shown, or the later win or loss
    // would count as seen.
    if (HasUnseenResult())
        SetStateData("resultShown", true);
    if (EventComplete())
        SetPendingAutoPopOnEndState(false);
}

// --- Levels ---

bool DadavUvoriQuestModel::CanMakeProgressOnLevelWin() const {
    return IsTaskInProgress() && !EventComplete() && BaseStandardizedQuestModel::CanMakeProgressOnLevelWin();
}

void DadavUvoriQuestModel::OnLevelPreWin() {
    // The flag was set when the level loaded, so a race joined in the middle of a level doesn't
    // count that level. The rivals then advance by time alone, without a share in the win or a
    // risk to their streaks.
    if (!canMakeProgressThisLevel)
        return UpdateLeaderboard(0);
    // The streak must grow before the rivals move. With a goal of 3 and a streak of 2, it becomes
    // 3, the race is no longer in progress, and UpdateLeaderboard returns without giving a rival
    // this win.
    SetStreak(Streak() + 1);
    ++StreakEarnedThisSession;
    UpdateLeaderboard(1);
}

void DadavUvoriQuestModel::OnLevelQuitOrLose() {
    // Clears the flag while reading it, so a second quit or loss event for the same level changes
    // nothing.
    if (!std::exchange(canMakeProgressThisLevel, false))
        return;
    LoseStreak();
    UpdateLeaderboard(0);
}

void DadavUvoriQuestModel::LoseStreak() {
    if (Streak() > 0)
        SetStreak(0);
}

// --- Start and end of a task ---

void DadavUvoriQuestModel::StartEvent() {
    SetStateData("started", true);
    // Makes the result of this new race count as unseen, even if the previous one was shown.
    SetStateData("resultShown", false);
    SetEventWasStarted(true);
    AutoShowRewardTooltip = true;
    // The streak isn't cleared here: EndTask and ResetEvent leave it at 0 when they clear the
    // started flag. New rivals also begin at 0, and the remembered scores are taken after they
    // exist.
    InitializeLeaderboard(true);
    RefreshPreviousScores();
    TrackActivation();
    RaiseStateChanged();
}

std::shared_ptr<IRewardSource> DadavUvoriQuestModel::ClaimRewards() {
    // Keeps a second tap from paying again.
    if (!TaskWon() || FinalRewardClaimed())
        return nullptr;
    // Both values are read before the task is closed, because EndTask raises the index and Rewards
    // would then return those of the next task.
    const RewardModels rewards = Rewards();
    const int32_t task = TaskIndex();
    BeginRun(*this);
    // The last task, or a lack of time for another, ends the event. The streak stays as it is
    // there, and FinalRewardClaimed stops a second payment. In the other branch EndTask clears the
    // started flag, so TaskWon fails instead.
    if (IsFinalTask() || TimeLeft() < 1) {
        SetStateData("finalRewardClaimed", true);
        SetPendingAutoPopOnEndState(false);
        RaiseStateChanged();
        MarkDeactivated();
    } else {
        EndTask(true);
    }
    if (rewards.empty())
        return nullptr;
    const auto source = std::make_shared<TaskRewardContext>(*this, Id(), task + 1);
    Pay(ToText(task), rewards, RewardSeed({ToText(task)}), source.get());
    return source;
}

void DadavUvoriQuestModel::EndTask(bool goToNext) {
    // Without this test, a second call could skip a task. With goToNext false the index stays, and
    // the player can join the same task again.
    if (!TaskStarted())
        return;
    if (goToNext)
        SetStateData("task", TaskIndex() + 1);
    SetStateData("started", false);
    SetStreak(0);
    RaiseStateChanged();
}

void DadavUvoriQuestModel::TerminateEvent() {
    if (IsTerminated())
        return;
    SetIsTerminated(true);
    RaiseTerminated();
}

// --- What the player has been shown ---

int32_t DadavUvoriQuestModel::LastDisplayedRank() const {
    // The first request takes the current rank as already displayed, so a fresh session starts
    // without a change of rank. This is why the field is mutable.
    if (lastDisplayedRank == uninitializedUITrackingNumber)
        lastDisplayedRank = GetPlayerLeaderboardRank();
    return lastDisplayedRank;
}

void DadavUvoriQuestModel::ResetUITrackingParameters() {
    lastDisplayedRank = uninitializedUITrackingNumber;
    CurrentCoffeeCupLane = uninitializedUITrackingNumber;
}

int32_t DadavUvoriQuestModel::GetPreviousScore(int32_t index, int32_t score) {
    // A row not yet known gets its own new score back and so shows no change. It is appended at
    // the end, so new rows have to be asked for in ascending order.
    if (index >= 0 && size_t(index) < previousScores.size())
        return std::exchange(previousScores[size_t(index)], score);
    previousScores.push_back(score);
    return score;
}

void DadavUvoriQuestModel::RefreshPreviousScores() {
    // Row 0 is the player, which puts the rival of slot 0 in row 1, and so on.
    previousScores = {Streak()};
    for (const DadavUvoriLeaderboardBot &bot : LeaderboardBots())
        previousScores.push_back(bot.CurrentScoreRoundedDown());
}

std::string DadavUvoriQuestModel::TitleText() const {
    const auto texts = Services::Translation();
    return DonutDuelEnabled() ? texts->Translate("donut_duel_title_no_number")
                              : Format(texts->Translate("donut_break_title"), DisplayTaskNumber());
}
std::string DadavUvoriQuestModel::TimerText() const {
    // An event can be complete with time left, for example after the last prize is claimed, and
    // must then not show a running clock.
    return EventComplete() ? Services::Translation()->Translate(TimeFormatTranslation::STD_ENDED)
                           : TimeFormat::MillisecondsToStdHumanReadableWithEnded(TimeLeft());
}

void DadavUvoriQuestModel::BindThemeData(const Delegate<void(DadavUvoriThemeData *)> &callback) {
    // Tests the optional and not the pointer inside it, so a finished load isn't repeated. Until
    // then each call starts its own load, and its callback runs when that load ends.
    if (themeData)
        return callback(themeData->Get());
    ServiceRef<IThemeService>()->LoadThemeDataContainer<DadavUvoriThemeData>(
        {this, [this, callback](DadavUvoriThemeData *container) {
             // Stored before the callback runs, so that a callback which binds again is answered
             // at once.
             themeData = container;
             callback(container);
         }});
}

// --- For testers ---

void DadavUvoriQuestModel::DebugUpdateBotStates() {
    const Bots &bots = LeaderboardBots();
    for (size_t slot = 0; slot < bots.size(); ++slot)
        StoreBot(int32_t(slot), bots[slot].GetPlayerMultipliers(), bots[slot].CurrentScore());
}
void DadavUvoriQuestModel::DebugResetEvent() {
    CountRun();
    ResetEvent();
}
void DadavUvoriQuestModel::DebugResetTask() {
    CountRun();
    SetStateData("started", false);
    SetStreak(0);
    SetStateData("finalRewardClaimed", false);
    RaiseStateChanged();
}
void DadavUvoriQuestModel::DebugRegenerateBots() {
    InitializeLeaderboard(true);
    RefreshPreviousScores();
    RaiseStateChanged();
}
void DadavUvoriQuestModel::DebugSimulateTimePassed(int32_t minutes) {
    // The timestamp is in seconds: 5 minutes move it back by 300, and the update below credits the
    // rivals with that much more time.
    SetStateData("leaderboardUpdatedAtTimestamp", LeaderboardUpdatedAtTimestamp() - minutes * 60);
    UpdateLeaderboard(0);
}
void DadavUvoriQuestModel::DebugSetStreak(int32_t streak) {
    // A value above the goal is cut to it, so with a goal of 3 a streak of 7 becomes 3 and wins
    // the task.
    SetStreak(std::clamp(streak, 0, Goal()));
    RaiseStateChanged();
}

void DadavUvoriQuestModel::Describe(TypeDescription<DadavUvoriQuestModel> type) {
    using Self = DadavUvoriQuestModel;
    // Shared by both botData lists below, since BotConfig takes a task's own list first and falls
    // back to the event's.
    const EventSettings bot = EventSettings().Has<int32_t>("*");
    type.Base<BaseStandardizedQuestModel>()
        .Fields<&Self::defaultMinTargetDailyLevelWins, &Self::defaultMaxTargetDailyLevelWins,
                &Self::defaultMinTargetDailyLevelWinPercentile, &Self::defaultMaxTargetDailyLevelWinPercentile,
                &Self::defaultMinPlayerPointsMultiplier, &Self::defaultMaxPlayerPointsMultiplier,
                &Self::defaultMinPlayerPointAccumulationChance, &Self::defaultMaxPlayerPointAccumulationChance,
                &Self::defaultMinStreakLossChance, &Self::defaultMaxStreakLossChance>()
        .Mark(
            EventSettings()
                .Has<List>("tasks", EventSettings().Has<int32_t>("goal").Has<List>("rewards").Has<List>("botData", bot))
                .Has<List>("botData", bot)
                .Has<bool>("donutDuelEnabled"));
}
DESCRIBED_TYPE(DadavUvoriQuestModel, "Tarrowby.DadavUvoriQuestModel")

}
