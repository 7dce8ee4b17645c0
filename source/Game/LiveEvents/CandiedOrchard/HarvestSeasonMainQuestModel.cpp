/*
 * Runs a chain of tasks in which an ended level plants fruit, time ripens it, and a harvest adds
 * items and pays rewards. The progress lives in stored counters and times, from which
 * CurrentTaskState derives the present step. OnLevelEnded raises the needed harvests, and
 * HarvestReady lets the total catch up and completes the task if its goal is met. The outcome
 * waits in queuedPopupData until the popup fetches it. Fetching can itself carry out the harvest,
 * so the popup data methods change state. The tracking class at the end reports the same counters
 * to analytics.
 */
#include "Game/LiveEvents/CandiedOrchard/HarvestSeasonMainQuestModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardSources.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Numbers.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

// --- Starting ---

void HarvestSeasonMainQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                             QuestModelManager &questModelManager) {
    BaseTBQuestModel::Initialize(id, questManager, questModelManager);
    queuedPopupData.reset();
    isInLevel = false;
    cachedUnlockedLevel = ServiceRef<User>()->UnlockedLevel();
    // If the device's clock was ahead when fruit was planted, the fruit ripens too late, perhaps after the event's end.
    // This corrects the time.
    WhenTimeIsKnown({this, [this](TimeSpan) {
                         // No fruit can need longer than one full grow time from now. With a grow
                         // time of 3600 and a clock at 10000, a stored time of 20000 is cut to
                         // 13600, while 12000 stays.
                         const int64_t latest = TimeFormat::NowCached() + GrowTimeSeconds();
                         if (NextHarvestTime() > latest)
                             SetNextHarvestTime(int32_t(latest));
                     }});
}

void HarvestSeasonMainQuestModel::Activate() {
    // Removes the data of an earlier run, which would end this one at once.
    StateObject().Remove(DATA_PATH);
    queuedPopupData.reset();
    for (const std::string_view name :
         {"totalRequiredItems", "totalHarvestedItems", "nextHarvestTime", "totalHarvests", "neededHarvests",
          "bonusItemHarvests", "neededBonusHarvests", "seenLowTime", "seenExpired", "seenLastPopup"})
        SetVarsData(name, 0);
    BaseTBQuestModel::Activate();
    // The target must be set before StartNextTask, because the items a task needs are worked out
    // from the target sessions. The counters must be zero by then too, as StartNextTask adds to
    // the total of required items.
    SetTargetSessions(std::min(MinimumSessions() * SessionsMultiplier(), MaxTargetValue()));
    StartNextTask(true);
}

void HarvestSeasonMainQuestModel::AddEventListeners() {
    using Self = HarvestSeasonMainQuestModel;
    BaseTBQuestModel::AddEventListeners();
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &Self::OnLevelEnded);
    // A lost level counts as much as a won one: both plant fruit through the same handler.
    handlers.Add<MatchGame::LevelLoseEvent>(this, &Self::OnLevelEnded);
    handlers.Add<MatchGame::LevelLoadComplete>(this, &Self::OnLoadLevel);
    handlers.Add<MapReady>(this, &Self::OnLevelUnload);
}

// --- Tasks ---

Dictionary HarvestSeasonMainQuestModel::CurrentTask() const {
    const List tasks = Tasks();
    // After the last task the stored index equals the number of tasks, so it is held at the last
    // entry: with 3 tasks, index 3 reads entry 2. An empty list gives -1, and thus a null
    // dictionary.
    const int32_t index = std::min(CurrentTaskIndex(), int32_t(tasks.Count()) - 1);
    return index >= 0 && tasks[size_t(index)].IsDictionary() ? tasks[size_t(index)].AsDictionary() : nullptr;
}
float HarvestSeasonMainQuestModel::CurrentTaskSessionsPercent() const {
    return Lenient<float>(CurrentTask(), "percentage").value_or(0);
}
int32_t HarvestSeasonMainQuestModel::ItemsNeededFor(const Dictionary &task) const {
    // Part of a harvest counts as a whole one. With a percentage of 0.25, 10 target sessions and
    // 20 items per harvest, 2.5 becomes 3 harvests, so 60 items. Missing settings count as 0.
    const float harvests = std::ceil(Lenient<float>(task, "percentage").value_or(0) * float(TargetSessions()));
    return int32_t(harvests) * Lenient<int32_t>(task, "itemsPerHarvest").value_or(0);
}
int32_t HarvestSeasonMainQuestModel::GetTotalItemsNeededForEvent() const {
    int32_t items = 0;
    for (const Value &task : Tasks())
        items += task.IsDictionary() ? ItemsNeededFor(task.AsDictionary()) : 0;
    return items;
}

// Returns true when no task is left.
bool HarvestSeasonMainQuestModel::StartNextTask(bool eventStart) {
    // At the start of the event the stored index is kept, otherwise it moves on by one; entries
    // that aren't dictionaries are skipped. When the list runs out, the index is still stored,
    // equal to the count, and the quest states are checked so that the quest can end.
    const List tasks = Tasks();
    const int32_t count = int32_t(tasks.Count());
    int32_t index = CurrentTaskIndex() + (eventStart ? 0 : 1);
    while (index < count && !tasks[size_t(index)].IsDictionary())
        ++index;
    SetCurrentTaskIndex(index);
    SetBonusItemsAtStartOfCurrentTask(BonusItemsHarvested());
    if (index < count) {
        // A running total over the tasks begun so far, not the need of one task: 60 items for the
        // first and 80 for the second make 140.
        SetTotalRequiredItems(TotalRequiredItems() + ItemsNeededForCurrentTask());
        return false;
    }
    ServiceRef<QuestStateController>()->Check();
    return true;
}

RewardModels HarvestSeasonMainQuestModel::RewardsIn(const Dictionary &definition) {
    RewardModels rewards;
    if (const Dictionary listed = DictionaryAt(definition, "rewards"))
        for (const auto &[name, reward] : listed)
            rewards.emplace_back().FromObject(reward);
    return rewards;
}
Dictionary HarvestSeasonMainQuestModel::CurrentTaskBonusRewards() const {
    return DictionaryAt(CurrentTask(), "bonusReward");
}
bool HarvestSeasonMainQuestModel::CanSpawnBonusItem() const {
    const Dictionary bonus = CurrentTaskBonusRewards();
    // The limit applies to each task, measured from the bonus items held when it began. If 2 were
    // held then and the count is 3, more may appear until 5 have been harvested.
    return bonus &&
           BonusItemsHarvested() < BonusItemsAtStartOfCurrentTask() + Lenient<int32_t>(bonus, "count").value_or(0);
}

// --- Growing ---

bool HarvestSeasonMainQuestModel::IsInCorrectLevel() const {
    const int32_t world = levelProgressionManager->Type();
    if (world == WorldType::RAINBOW_RUN)
        return true;
    // In a level, the comparison uses the unlocked level saved when the level was loaded, so the
    // answer doesn't change if a win raises the player's unlocked level in the meantime.
    if (isInLevel)
        return levelDataPayload->CurrentLevel() == cachedUnlockedLevel;
    const ServiceRef<User> player;
    return player->CurrentLevel == player->UnlockedLevel() && world == WorldType::DEFAULT;
}

// The order of the tests matters. Before the first harvest, fruit can be picked without playing a
// level. That harvest brings both counts to 1, which means PlayLevel. An ended level raises the
// needed count to 2 and sets the time: Ripening until then, CanHarvest after it, and PlayLevel
// again once the total is 2.
HarvestSeasonMainQuestModel::TaskState HarvestSeasonMainQuestModel::CurrentTaskState() const {
    if (TotalHarvests() == 0)
        return TaskState::CanHarvest;
    if (TimeFormat::NowCached() < NextHarvestTime())
        return TaskState::Ripening;
    return TotalHarvests() == NeededHarvests() ? TaskState::PlayLevel : TaskState::CanHarvest;
}

void HarvestSeasonMainQuestModel::OnLoadLevel() {
    cachedUnlockedLevel = ServiceRef<User>()->UnlockedLevel();
    isInLevel = true;
    hasProgressedThisLevel = false;
}

void HarvestSeasonMainQuestModel::OnLevelEnded() {
    if (IsExpired() || CurrentTaskState() != TaskState::PlayLevel || HasPriorityPopupData() || !IsInCorrectLevel())
        return;
    hasProgressedThisLevel = true;
    // The raised count alone ends the PlayLevel step, so a second end event for the same level is
    // turned away by the check above.
    SetNeededHarvests(NeededHarvests() + 1);
    SetNextHarvestTime(int32_t(TimeFormat::NowCached()) + GrowTimeSeconds());
    if (CanSpawnBonusItem()) {
        const float chance = Lenient<float>(CurrentTaskBonusRewards(), "percentage").value_or(0);
        // The draw must lie below the chance in hundredths: with 0.25, a draw of 24 wins and 25
        // doesn't. A chance of 0 never wins, since the lowest draw is 0.
        if (chance * 100 > float(random.CreateInt(0, 100)))
            SetNeededBonusItemsHarvested(NeededBonusItemsHarvested() + 1);
    }
    QueuePopupData(GeneratePopupData(true, false));
}

// --- The harvest ---

bool HarvestSeasonMainQuestModel::HarvestReady(bool skipExpiredCheck) {
    // Priority data that is still queued blocks a further harvest, so its result can't be
    // overwritten before the popup has fetched it. TellOfEnd skips the expiry check to pick fruit
    // that ripened in time.
    if (!IsRipe() || (IsExpired() && !skipExpiredCheck) || HasPriorityPopupData())
        return false;
    const int32_t before = TotalHarvestedItems(), progressBefore = CurrentProgress();
    SetTotalHarvestedItems(before + Lenient<int32_t>(CurrentTask(), "itemsPerHarvest").value_or(0));
    SetTotalHarvests(TotalHarvests() + 1);
    // Generated after the harvest is counted but before the task can change, so the needed items
    // are those of the task just harvested. The state is then set by hand, because the raised
    // count has already moved CurrentTaskState on.
    HarvestFestivalPopupData data = GeneratePopupData(false, true);
    data.CurrentState = TaskState::CanHarvest;
    data.PreviousProgress = progressBefore;
    // The first harvest had no level before it, so the needed count is raised here to match the
    // total. The generated data already takes the guide as complete, because a harvest has been
    // counted; the popup still has to show it this once.
    if (before == 0) {
        SetNeededHarvests(NeededHarvests() + 1);
        data.FtueComplete = false;
        if (auto *guide = QuestFtue())
            guide->IncrementShown(*this);
    }
    // The bonus and the tracking come before CompleteTask, while the current task and its index
    // are still those the fruit belongs to.
    HarvestBonusItem(data);
    if (const ServiceRef<IEventTrackingController> tracking; tracking)
        tracking->TrackProgress();
    if (CurrentTaskComplete())
        CompleteTask(data);
    queuedPopupData = std::move(data);
    return true;
}

// Pays at once and returns the id of the reward's source, which the popup data carries along. The
// name and number form the payment's key, such as "Bonus_Tier_0/1" for the first bonus item,
// harvested in the first task.
std::string HarvestSeasonMainQuestModel::Grant(const RewardModels &rewards, const std::string &name, int32_t number) {
    DefaultRewardSource source("HarvestFestival_" + name, RewardConstants::Context::FREE, DisplayName());
    Pay(Format("{0}/{1}", name, number), rewards, -1, &source);
    return *source.Id();
}

void HarvestSeasonMainQuestModel::HarvestBonusItem(HarvestFestivalPopupData &data) {
    const RewardModels rewards = RewardsIn(CurrentTaskBonusRewards());
    if (!HarvestContainsBonusItem() || rewards.empty())
        return;
    // The empty list is ruled out above, and the size serves as the upper bound of the draw, which
    // must therefore be exclusive for the index to stay in range.
    data.BonusReward = rewards[size_t(random.CreateInt(0, int32_t(rewards.size())))];
    SetBonusItemsHarvested(BonusItemsHarvested() + 1);
    data.BonusRewardSource =
        Grant({*data.BonusReward}, "Bonus_Tier_" + ToText(CurrentTaskIndex()), BonusItemsHarvested());
}

void HarvestSeasonMainQuestModel::CompleteTask(HarvestFestivalPopupData &data) {
    // Rewards and source name are read before StartNextTask moves the index; afterwards they would
    // belong to the next task. The needed items and progress further down are read after it for
    // the opposite reason, and are left unset when no task remains.
    const RewardModels rewards = CurrentTaskRewards();
    const std::string source = "Harvest_Tier_" + ToText(CurrentTaskIndex());
    data.TaskComplete = true;
    data.CanGiveRewardsAfterQuestEnd = HasHarvestAfterQuestEnd();
    data.FinalHarvest = StartNextTask(false);
    data.TaskRewardSource = Grant(rewards, source);
    if (data.FinalHarvest)
        return;
    data.NextTaskProgressNeeded = ItemsNeededForCurrentTask();
    data.OverflowTaskProgress = CurrentProgress();
}

bool HarvestSeasonMainQuestModel::HasHarvestAfterQuestEnd() const {
    // The harvest time is in seconds and the expiry in milliseconds. An expiry of 5000000 becomes
    // 5000, so fruit due at 4999 counts and fruit due at 5000 doesn't. Only the times are
    // compared; whether there is fruit to pick is left to HarvestReady.
    return NextHarvestTime() < GetVarsData<int64_t>("expiresAt", 0) / 1000;
}

// --- The guide ---

SnoozableQuestFtue *HarvestSeasonMainQuestModel::QuestFtue() const { return GetComponent<SnoozableQuestFtue>(); }
// False as well when the quest has no guide component. ShowLowTime then never returns true, and an
// active quest shows progress only for queued data or an untold end.
bool HarvestSeasonMainQuestModel::FtueCompleted() const { return QuestFtue() && QuestFtue()->IsCompleted(this); }
bool HarvestSeasonMainQuestModel::HasShownQuestFtue() const {
    return QuestFtue() && QuestFtue()->GetShownCount(*this) > 0;
}
void HarvestSeasonMainQuestModel::Snooze() {
    if (auto *guide = QuestFtue())
        guide->Snooze(this);
}

// --- Progress and news for the popup ---

bool HarvestSeasonMainQuestModel::HasProgressed() const {
    // The cast is needed because CanShowProgress isn't const: it has the quest states checked
    // before it answers, so even this query may move the quest on.
    return const_cast<HarvestSeasonMainQuestModel *>(this)->CanShowProgress();
}

bool HarvestSeasonMainQuestModel::IsDone() const {
    return State() == QuestModelState::Completed || State() == QuestModelState::RewardsGranted;
}

// A finished quest stays quiet once its last popup was fetched, and so does any quest during a
// level that doesn't count. The states are checked before the rest, so that an end that has just
// come is noticed. Queued data and an untold end come first, then ripe fruit if the guide is
// complete, else the guide itself.
bool HarvestSeasonMainQuestModel::CanShowProgress() {
    if ((IsDone() && SeenLastPopup() > 0) || (isInLevel && !IsInCorrectLevel()))
        return false;
    ServiceRef<QuestStateController>()->Check();
    if (HasQueuedPopupData() || HasUntoldEnd())
        return true;
    if (!IsActive() || FtueCompleted())
        return IsActive() && IsRipe();
    // Once the guide can't be put off any more, it only opens from the badge.
    return QuestFtue() && QuestFtue()->CanSnooze(this) && QuestFtue()->ShouldShow(this, false);
}

bool HarvestSeasonMainQuestModel::HasNews() {
    if (!CanShowProgress())
        return false;
    // Before the first harvest the only news is the guide, and putting it off once is enough to
    // silence it here.
    if (TotalHarvests() == 0)
        return IsActive() && QuestFtue() && QuestFtue()->SnoozeCount(*this) == 0;
    return IsExpired() || CurrentTaskState() != TaskState::Ripening;
}

bool HarvestSeasonMainQuestModel::HasExpiredEventState() const {
    return (queuedPopupData && queuedPopupData->Expired) || HasUntoldEnd();
}

// Queues the data by which the popup tells of the event's end. Picks fruit that was ripe before the end.
void HarvestSeasonMainQuestModel::TellOfEnd() {
    SetSeenExpired(SeenExpired() + 1);
    if (HasHarvestAfterQuestEnd())
        HarvestReady(true);
    // If the harvest has queued data, that is kept and tells of the end too, since
    // GeneratePopupData copies the expiry into it.
    if (!HasQueuedPopupData())
        queuedPopupData = GeneratePopupData(false, true);
}

// Not a plain query: a true answer is recorded and won't be given again until Activate clears the
// counter. GeneratePopupData calls this, so generating data uses up the notice even if
// QueuePopupData then drops that data.
bool HarvestSeasonMainQuestModel::ShowLowTime() {
    if (SeenTimeLow() >= 1 || TimeLeft() >= LowTimeAmount() || !FtueCompleted() || IsExpired())
        return false;
    SetSeenTimeLow(1);
    return true;
}

void HarvestSeasonMainQuestModel::QueuePopupData(HarvestFestivalPopupData data) {
    if (!HasPriorityPopupData())
        queuedPopupData = std::move(data);
}

HarvestSeasonMainQuestModel::HarvestFestivalPopupData HarvestSeasonMainQuestModel::OpeningPopupData() {
    // While the guide is unfinished and nothing is queued, the popup gets fresh data without a
    // harvest, so the fruit stays on the tree for the player to pick.
    const bool hasGuide = QuestFtue() && !FtueCompleted() && !IsExpired() && !HasQueuedPopupData();
    return hasGuide ? GeneratePopupData(false, true) : GetOrGeneratePopupData();
}

HarvestSeasonMainQuestModel::HarvestFestivalPopupData HarvestSeasonMainQuestModel::GetOrGeneratePopupData() {
    if (HasUntoldEnd())
        TellOfEnd();
    else
        HarvestReady(false);
    // Tested after the harvest, which may have completed the last task and thereby the quest.
    if (IsDone())
        SetSeenLastPopup(1);
    HarvestFestivalPopupData data = queuedPopupData ? std::move(*queuedPopupData) : GeneratePopupData(false, false);
    // Moving the content out leaves the optional filled, so without the reset the data would still
    // count as queued and would block the next harvest or be shown again.
    queuedPopupData.reset();
    return data;
}

HarvestSeasonMainQuestModel::HarvestFestivalPopupData
HarvestSeasonMainQuestModel::GeneratePopupData(bool levelCompleted, bool priorityState) {
    HarvestFestivalPopupData data;
    data.PriorityPopupState = priorityState;
    data.CurrentState = CurrentTaskState();
    data.FtueComplete = TotalHarvests() > 0;
    data.BonusRewardFtueComplete = BonusItemsHarvested() > 0;
    data.LevelCompleted = levelCompleted;
    data.NextHarvestTimestamp = NextHarvestTime();
    data.GrowTimeSeconds = GrowTimeSeconds();
    data.TaskProgressNeeded = ItemsNeededForCurrentTask();
    data.CurrentProgress = CurrentProgress();
    data.ProgressEarnedPerHarvest = Lenient<int32_t>(CurrentTask(), "itemsPerHarvest").value_or(0);
    data.HarvestContainsBonusReward = HarvestContainsBonusItem();
    data.TaskCount = int32_t(Tasks().Count());
    data.CurrentTaskIndex = CurrentTaskIndex();
    // True for the last task and also after it: with 3 tasks, for index 2 and index 3. The rewards
    // and needed items stay those of the last task then, as CurrentTask holds the index at the
    // end.
    data.FinalBar = data.CurrentTaskIndex >= data.TaskCount - 1;
    data.LowTime = ShowLowTime();
    data.TaskCompleteRewards = CurrentTaskRewards();
    data.fruitTypeSingular = FruitTypeSingular();
    data.fruitTypePlural = FruitTypePlural();
    data.fruitTypeCapital = FruitTypeCapital();
    data.fruitTypeCapitalPlural = FruitTypeCapitalPlural();
    data.Expired = IsExpired();
    data.TimeLeft = TimeLeft();
    return data;
}

void HarvestSeasonMainQuestModel::Describe(TypeDescription<HarvestSeasonMainQuestModel> type) {
    // The rewards are keyed by freely chosen names, which RewardsIn ignores; it reads only the
    // values.
    const EventSettings rewards = EventSettings().Has<Dictionary>("*", RewardSettings());
    type.Base<BaseTBQuestModel>().Mark(
        EventSettings()
            .Has<List>("tasks", EventSettings()
                                    .Has<float>("percentage")
                                    .Has<int32_t>("itemsPerHarvest")
                                    .Has<Dictionary>("rewards", rewards)
                                    .Has<Dictionary>("bonusReward", EventSettings()
                                                                        .Has<int32_t>("count")
                                                                        .Has<float>("percentage")
                                                                        .Has<Dictionary>("rewards", rewards)))
            .Has<int32_t>("growTimeSeconds", "minimumSessions", "daysInEvent", "maxTargetValue", "lowTime")
            .Has<std::string>("backgroundSpriteKey", "fruitTypeSingularKey", "fruitTypePluralKey",
                              "fruitTypeCapitalKey", "fruitTypeCapitalPluralKey"));
}
DESCRIBED_TYPE(HarvestSeasonMainQuestModel, "Tarrowby.HarvestSeasonMainQuestModel")

// --- Analytics ---

class HarvestFestivalQuestTracking final : public BaseQuestTracking {
public:
    static constexpr const char *EVENT_ID = "HarvestSeasonMainQuestModel";

    std::string GetEventId(IEventModel &model) const override {
        const auto *harvest = Harvest(model);
        return harvest ? std::string(EVENT_ID) + "_Tier_" + ToText(harvest->CurrentTaskIndex()) : EVENT_ID;
    }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const auto *harvest = Harvest(model);
        return harvest ? harvest->GetTotalItemsNeededForEvent() : 0;
    }
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        const auto *harvest = Harvest(model);
        return harvest ? harvest->TotalHarvestedItems() : 0;
    }
    // The percentage is of the whole event, not of the current task: 45 of 200 items give 22.5,
    // which rounds to the even 22. With no tasks the total would be 0, and the check on the
    // current task's need avoids dividing by it.
    int32_t GetCompletionRate(IEventModel &model) const override {
        const auto *harvest = Harvest(model);
        return !harvest || harvest->ItemsNeededForCurrentTask() <= 0
                   ? 0
                   : int32_t(RoundHalfEven(100.f * float(harvest->TotalHarvestedItems()) /
                                           float(harvest->GetTotalItemsNeededForEvent())));
    }
    static void Describe(TypeDescription<HarvestFestivalQuestTracking> type) { type.Base<BaseQuestTracking>(); }

private:
    static const HarvestSeasonMainQuestModel *Harvest(IEventModel &model) {
        // Gives null for a model of another type, which is why each caller has a fallback value.
        return dynamic_cast<const HarvestSeasonMainQuestModel *>(&model);
    }
};
DESCRIBED_TYPE(HarvestFestivalQuestTracking, "Tarrowby.HarvestFestivalQuestTracking")

}
