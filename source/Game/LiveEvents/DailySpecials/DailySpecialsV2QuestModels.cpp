/*
 * Holds the day's tasks and works out how far the player has come. Activate copies the tasks from
 * the configuration into the quest's state and turns their percentages into numbers of wins. After
 * that the current task follows from the attempts used since activation, while the wins and the
 * choice of reward come from sub-quests, which are found by their type. DetermineState combines
 * these into the one state that the popup shows, and may restart the day on the way.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialsV2QuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/Player/Days/WinsPerDay.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Stats.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view TASKS = "tasks";
static constexpr std::string_view START_TASK_PROGRESS = "startTaskProgress";

// --- Activation and progress ---

void DailySpecialsV2MainQuestModel::Activate() {
    SetAttemptsAvailable(AttemptsAvailable());
    SetCompletionCount(CompletionCount());
    // A clone, because CalculateLevels writes into the tasks and must not change the
    // configuration.
    SetStateData(TASKS, Value(ConfigData<List>(TASKS, List(nullptr))).Clone());
    // The attempts used and the start value below begin as the same number, and CurrentTaskIndex
    // is their difference. If both are 7, the index is 0; when 8 attempts are used, it is 1.
    SetAttemptsUsed(AttemptsAvailable());
    SetVarsData(START_TASK_PROGRESS, AttemptsUsed());
    // Needs the tasks stored above, and comes before the base's activation so that the wins
    // required are known by then.
    CalculateLevels();
    BaseTBQuestModel::Activate();
}

void DailySpecialsV2MainQuestModel::CalculateLevels() {
    const int32_t usual = ServiceRef<WinsPerDayTracker>()->GetTargetWin(WinTargetBellCurveZTableConstant());
    // The maximum is applied first and the minimum last, so the minimum wins if the two contradict
    // each other. A usual 14 with limits of 3 and 10 gives 10.
    const int32_t target = std::max(std::min(usual, MaxWinsPerDay()), MinWinsPerDay());
    const List tasks = GetStateData<List>(TASKS, List(nullptr));
    int32_t sum = 0;
    for (int32_t index = 0; index < TaskCount; ++index) {
        // Fills up a list that is too short, so that GetTaskData finds an entry to write to. One
        // entry for each step is enough, as the index grows by one.
        if (tasks && index >= int32_t(tasks.Count()))
            tasks.Add(Dictionary());
        const Dictionary task = GetTaskData(index);
        // The percentages are cumulative. With a target of 10, the values 30 and 70 give goals of
        // 3 and 7, so the first task needs 3 wins and the second 7 - 3 = 4.
        const float share =
            float(Lenient<int32_t>(task, "totalWinsPerDayPercentage").value_or(0)) / 100 * float(target);
        // Rounding takes halves to the even number, so 2.5 becomes 2 and 3.5 becomes 4; truncating
        // gives 2 and 3.
        const int32_t goal = int32_t(ShouldTruncateLevelsToBeat() ? std::floor(share) : RoundHalfEven(share));
        // Each task needs at least one win, even if its goal is no higher than the sum so far.
        // Small targets can therefore add up to more wins than the target.
        const int32_t wins = std::max(goal - sum, 1);
        task.Set("levelsToBeat", wins);
        sum += wins;
    }
    SetStateData(TASKS, tasks);
    // GetWinsRequired reads the stored tasks, so this has to follow SetStateData.
    SetLastCompletedGoal(GetWinsRequired(TaskCount - 1));
}

bool DailySpecialsV2MainQuestModel::IsActive() const {
    // Granted rewards still count as active, so that the event stays available after its last
    // task, when the popup asks the player to come back.
    return FeatureServiceReady() && (State() == QuestModelState::RewardsGranted || BaseTBQuestModel::IsActive());
}
void DailySpecialsV2MainQuestModel::RefreshLastProgress() {
    BaseTBQuestModel::RefreshLastProgress();
    previousTaskAttempts = AttemptsAvailable();
}
bool DailySpecialsV2MainQuestModel::CanMakeProgressOnLevelWin() const {
    // Counts the wins left in the whole day, not just in the current task. With a start at 100
    // beaten levels, 12 wins required in total and 108 levels beaten now, 100 - 108 + 12 = 4 are
    // left; at 112 none are.
    const WinLevelsQuestModel *const first = GetTaskQuestByNumber(0);
    int32_t winsLeft = first ? first->GetVarsData<int32_t>("start", 0) - stats->BeatenLevels() : 0;
    for (int32_t task = 0; task < TaskCount; ++task)
        winsLeft += GetWinsRequired(task);
    return winsLeft > 0 && TimeLeft() > 0 && BaseTBQuestModel::CanMakeProgressOnLevelWin();
}
bool DailySpecialsV2MainQuestModel::WillLoseProgressOnLoss() const {
    // True only when a single win is missing, such as 2 of 3, and the level has been attempted.
    return levelProgressionManager->LevelAttempted() && CanMakeProgressOnLevelWin() &&
           CurrentTaskWinsRequired() - CurrentTaskWins() == 1;
}

bool DailySpecialsV2MainQuestModel::ShouldShowFtue(bool incrementIfTrue) {
    // The order matters: an inactive event never reaches the ftue, so it can't use up a showing.
    return IsActive() && ftue && ftue->ShouldShow(this, incrementIfTrue);
}
bool DailySpecialsV2MainQuestModel::HasShownFTUE() const {
    // Passes false, so that asking doesn't count as a showing. The result is also true if the
    // event is inactive or has no ftue.
    return !const_cast<DailySpecialsV2MainQuestModel *>(this)->ShouldShowFtue(false);
}

// --- The tasks ---

int32_t DailySpecialsV2MainQuestModel::CurrentTaskIndex() const {
    return int32_t(AttemptsUsed() - GetVarsData<int64_t>(START_TASK_PROGRESS, 0));
}
Dictionary DailySpecialsV2MainQuestModel::GetTaskData(int32_t task) const {
    const List tasks = GetStateData<List>(TASKS, List(nullptr));
    // An index outside the list gives an empty dictionary instead of an error. Callers rely on
    // this, since the current index can move past the last task.
    const bool isThere = tasks && task >= 0 && task < int32_t(tasks.Count()) && tasks[size_t(task)].IsDictionary();
    return isThere ? tasks[size_t(task)].AsDictionary() : Dictionary();
}
int32_t DailySpecialsV2MainQuestModel::GetWinsRequired(int32_t task) const {
    return Lenient<int32_t>(GetTaskData(task), "levelsToBeat").value_or(0);
}

// Goes through the sub-quests in the order of their ids and returns the first of type T that the
// condition accepts, or null. Ids without a quest and quests of another type are skipped.
template <typename T, typename Condition>
T *DailySpecialsV2MainQuestModel::FindSubQuest(Condition matches) const {
    for (const std::string &id : SubQuestIds()) {
        T *quest = dynamic_cast<T *>(questModelManager().GetById(id));
        if (quest && matches(*quest))
            return quest;
    }
    return nullptr;
}
WinLevelsQuestModel *DailySpecialsV2MainQuestModel::GetTaskQuestByNumber(int32_t number) const {
    // The default of -1 keeps a quest without an index from passing for task 0.
    return FindSubQuest<WinLevelsQuestModel>(
        [number](const auto &task) { return task.template GetVarsData<int32_t>("taskIndex", -1) == number; });
}
WinLevelsQuestModel *DailySpecialsV2MainQuestModel::CurrentTask() const {
    if (!MilestoneReached())
        return FindSubQuest<WinLevelsQuestModel>([](const auto &task) { return task.IsActive(); });
    WinLevelsQuestModel *completed = nullptr;
    // The condition never accepts, so that the search visits all tasks and the last completed one
    // remains. If tasks 0 and 1 are both complete, the result is task 1, provided that the ids are
    // in the order of the tasks.
    FindSubQuest<WinLevelsQuestModel>([&completed](auto &task) {
        completed = task.Progress() >= 1 ? &task : completed;
        return false;
    });
    return completed;
}
RewardChoiceQuestModel *DailySpecialsV2MainQuestModel::RewardChoiceQuestModel() const {
    return FindSubQuest<Tarrowby::RewardChoiceQuestModel>([](const auto &) { return true; });
}

int32_t DailySpecialsV2MainQuestModel::CurrentTaskWins() const {
    const WinLevelsQuestModel *task = CurrentTask();
    // Progress is a fraction, so the product can be slightly off a whole number. For 2 of 3 wins,
    // about 0.667 * 3 is rounded to 2.
    return task ? int32_t(RoundHalfEven(task->Progress() * float(CurrentTaskWinsRequired()))) : 0;
}
int32_t DailySpecialsV2MainQuestModel::GetCurrentProgress(int32_t task) const {
    // If task 1 is the current one, task 0 gives all its required wins, task 1 those won so far
    // and task 2 gives 0. Without a current task each gives 0.
    if (!CurrentTask() || task > CurrentTaskIndex())
        return 0;
    return task < CurrentTaskIndex() ? GetWinsRequired(task) : CurrentTaskWins();
}

// --- The season ---

SeasonalRewardsMainQuestModel *DailySpecialsV2MainQuestModel::SeasonalQuestModel() const {
    return dynamic_cast<SeasonalRewardsMainQuestModel *>(questModelManager().GetById(SeasonalQuestId()));
}
bool DailySpecialsV2MainQuestModel::SeasonVisible() const {
    const SeasonalRewardsMainQuestModel *season = SeasonalQuestModel();
    // Relies on the order of the enum's values. An expired season is still visible here, unlike in
    // SeasonInProgress, which needs an active one.
    return season && season->State() > QuestModelState::Locked && season->State() <= QuestModelState::Expired;
}
bool DailySpecialsV2MainQuestModel::SeasonInProgress() const {
    const SeasonalRewardsMainQuestModel *season = SeasonalQuestModel();
    return season && season->IsActive();
}

// --- The popup's state ---

void DailySpecialsV2MainQuestModel::DetermineState() {
    using enum SeasonalQuestsState;
    const auto *choice = RewardChoiceQuestModel();
    if (!choice)
        Services::GetLogger<DailySpecialsV2MainQuestModel>().Error("RewardChoiceQuestModel is null.");
    const bool hasTime = TimeLeft() >= 1;
    // The choice of reward decides first. Only if it is locked or missing do the day's own time
    // and state decide, below the switch.
    switch (choice ? choice->State() : QuestModelState::Locked) {
    case QuestModelState::Available:
    case QuestModelState::InProgress:
    case QuestModelState::AbleToComplete:
        if (MilestoneReached())
            seasonalQuestsState = Unclaimed;
        else if (hasTime)
            seasonalQuestsState = CompleteAll;
        // With neither a waiting reward nor time left, the former state stays.
        return;
    case QuestModelState::Completed:
    case QuestModelState::RewardsGranted:
        seasonalQuestsState = ComeBack;
        return;
    case QuestModelState::Expired:
        // A reward that was earned but not chosen can still be claimed after the choice has
        // expired.
        seasonalQuestsState = MilestoneReached() ? Unclaimed : ComeBack;
        return;
    case QuestModelState::Locked:
        break;
    }
    if (!hasTime) {
        seasonalQuestsState = Expired;
    } else if (State() != QuestModelState::RewardsGranted) {
        seasonalQuestsState = CompleteAll;
    } else if (LoopDailyQuests()) {
        // Restarts the day at once, so the popup goes straight on to new tasks instead of asking
        // the player to come back.
        ResetDailyQuests();
        seasonalQuestsState = CompleteAll;
    } else {
        seasonalQuestsState = ComeBack;
    }
}
void DailySpecialsV2MainQuestModel::ResetDailyQuests() {
    SetVarsData("expiresAt", 0);
    // Checks right away, so that the changed expiry takes effect before DetermineState returns to
    // the popup.
    ServiceRef<QuestStateController>()->Check();
}

// --- Sub-quests ---

void DailySpecialsV2TaskQuestModel::Activate() {
    // The old data goes first, so that a repeated task doesn't begin with its former progress. In
    // the other order, whatever the base stores there would be lost.
    ResetData();
    BaseTBQuestModel::Activate();
}
void DailySpecialsV2TaskQuestModel::ResetData() { StateObject().Remove(DATA_PATH); }

std::string DailySpecialsV2RewardChoiceQuestModel::AlternateID() const {
    const auto *specials = ServiceRef<IQuestModelManager>()->GetFirstActiveQuest<DailySpecialsV2MainQuestModel>();
    // The 1 after the placeholder is fixed text: index 0 gives "ds2_rewards_Task_01" and index 2
    // gives "ds2_rewards_Task_21".
    return specials ? Format("ds2_rewards_Task_{0}1", specials->CurrentTaskIndex()) : "ds2_rewards_NULL_MODEL";
}

void DailySpecialsV2MainQuestModel::Describe(TypeDescription<DailySpecialsV2MainQuestModel> type) {
    // The settings may name "levelsToBeat" for a task, but CalculateLevels overwrites it in the
    // quest's own copy on activation.
    type.Base<BaseTBQuestModel>().Fields<&DailySpecialsV2MainQuestModel::ftue>().Mark(
        EventSettings()
            .Has<List>("tasks", EventSettings()
                                    .Has<int32_t>("totalWinsPerDayPercentage", "levelsToBeat")
                                    .Has<Dictionary>("reward", RewardSettings())
                                    .Has<List>("choices", EventSettings()
                                                              .Has<Dictionary>("r1", RewardSettings())
                                                              .Has<Dictionary>("r2", RewardSettings())))
            .Has<int32_t>("minWinsPerDay", "maxWinsPerDay")
            .Has<float>("winTargetBellCurveZTableConstant")
            .Has<bool>("shouldTruncateLevelsToBeat", "loopDailyQuests")
            .Has<std::string>("seasonalQuestId"));
}
void DailySpecialsV2TaskQuestModel::Describe(TypeDescription<DailySpecialsV2TaskQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings());
}
void DailySpecialsV2RewardChoiceQuestModel::Describe(TypeDescription<DailySpecialsV2RewardChoiceQuestModel> type) {
    type.Base<Tarrowby::RewardChoiceQuestModel>().Mark(EventSettings());
}
DESCRIBED_TYPE(DailySpecialsV2MainQuestModel, "Tarrowby.DailySpecialsV2MainQuestModel")
DESCRIBED_TYPE(DailySpecialsV2TaskQuestModel, "Tarrowby.DailySpecialsV2TaskQuestModel")
DESCRIBED_TYPE(DailySpecialsV2RewardChoiceQuestModel, "Tarrowby.DailySpecialsV2RewardChoiceQuestModel")

}
