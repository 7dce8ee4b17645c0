/*
 * Carries the daily tasks from their start to the payment of their rewards. Progress coordinators
 * pass scores to the unfinished tasks, and OnTaskScoreUpdated has the result saved at the end of
 * the frame. A check on the second ticker waits for the time to run out, then cuts off the scores
 * and completes the event. Once it is completed and no task is left to claim, TryForceRewarded
 * closes it. tasksSave is shared by saving and loading: while a save is pending, no second one is
 * scheduled and no stored tasks are loaded.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"

#include "Game/EventKit/Coordinators/ProgressCoordinatorFactoryComponent.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemCustomData.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemStandardizedEventLayer.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemTracking.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialTasksComponent.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/TimeLeft.h"
#include "GameServices/data/Data.h"

namespace Tarrowby {

using namespace Norvex;

// --- Life cycle ---

void DailySpecialGemModel::Initialize(UserEvent userEvent) {
    AbstractGemModel::Initialize(std::move(userEvent));
    // The check goes on until it finds the time over or Dispose leaves the ticker.
    SecondTicker::Follow({this, &DailySpecialGemModel::CheckTimeRemaining});
}

void DailySpecialGemModel::InitializeComponents() {
    // The exchange sets the flag and returns its old value, so a second call ends here.
    if (std::exchange(areComponentsInitialized, true))
        return;
    AbstractGemModel::InitializeComponents();
    InitializeProgressCoordinatorSelector();
}

void DailySpecialGemModel::Activate() {
    AbstractGemModel::Activate();
    // Written directly, not through the save at the end of the frame, so the tasks and the bucket
    // are in the state before the layer starts the event.
    SetStateData(TASKS, TasksToSave());
    SetStateData(CURRENT_BUCKET_INDEX, CurrentBucketIndex);
    if (auto *layer = GetComponent<DailySpecialGemStandardizedEventLayer>())
        layer->StartEvent();
    if (auto *tracking = GetComponent<DailySpecialGemTracking>())
        tracking->TrackStart();
}

void DailySpecialGemModel::Refresh() {
    AbstractGemModel::Refresh();
    // The tasks have to be loaded before the subscriptions are renewed, because each subscription
    // is bound to a task object that loading may replace.
    FollowTasks();
    InitializeProgressCoordinatorSelector();
}

// Loads the tasks from the event's state if they differ from the current ones, since the player may have done some on
// another device.
void DailySpecialGemModel::FollowTasks() {
    const auto stored = GetStateData<Dictionary>(TASKS, nullptr);
    auto *component = GetComponent<DailySpecialTasksComponent>();
    // While a save is pending, the stored tasks are older than those in memory, and loading them
    // would undo the latest progress.
    if (stored && component && tasksSave.IsOver() && !gs::data::Data::GetDelta(stored, TasksToSave()).IsEmpty())
        component->TryLoadInProgressTasks();
}

void DailySpecialGemModel::Dispose() {
    SecondTicker::Leave({this, &DailySpecialGemModel::CheckTimeRemaining});
    // A save that is still waiting must not run on a disposed model.
    tasksSave.Stop();
    UnsubscribeFromScores();
    AbstractGemModel::Dispose();
}

// Tells a locked event that was never started from one that was started before. The badge uses it
// for its pip.
bool DailySpecialGemModel::PrerequisiteComplete() const {
    const auto *layer = GetComponent<DailySpecialGemStandardizedEventLayer>();
    return layer && layer->CurrentState() == PlayerFacingStates::LOCKED && !layer->EventWasStarted();
}

// --- Progress ---

Dictionary DailySpecialGemModel::ProgressCoordinatorConfig() const {
    return ConfigData<Dictionary>(PROGRESS_COORDINATOR_CONFIG, nullptr);
}

void DailySpecialGemModel::UnsubscribeFromScores() const {
    if (auto *factory = GetComponent<ProgressCoordinatorFactoryComponent>())
        factory->UnsubscribeFromScoreUpdates();
}

// Subscribes the unfinished tasks anew. The old subscriptions are dropped first, so that repeated
// calls, such as one at each Refresh, don't count a score twice. If the event isn't in progress,
// nothing is changed.
void DailySpecialGemModel::InitializeProgressCoordinatorSelector() {
    auto *factory = GetComponent<ProgressCoordinatorFactoryComponent>();
    if (!factory || GemUserEvent()->State != GemUserEventState::InProgress)
        return;
    factory->UnsubscribeFromScoreUpdates();
    const Dictionary settings = ProgressCoordinatorConfig();
    for (const DailySpecialTaskPtr &task : Tasks) {
        if (task->IsComplete())
            continue;
        // A coordinator is addressed by score type and difficulty together, so two tasks with the
        // same score type but different difficulties are kept apart.
        const std::string instance = task->Difficulty.empty() ? "easy" : task->Difficulty;
        factory->SetProgressCoordinatorData(task->ScoreType, instance,
                                            *CreateProgressCoordinatorDataContext(task->ScoreType, settings));
        factory->SubscribeToScoreUpdates(task->ScoreType, instance, task->Progress,
                                         Delegate(task.get(), &DailySpecialTask::OnScoreUpdateCallback));
    }
}

// Adds a single task and leaves the other subscriptions as they are, unlike
// InitializeProgressCoordinatorSelector.
void DailySpecialGemModel::RegisterProgressCoordinator(DailySpecialTask &task) {
    if (auto *factory = GetComponent<ProgressCoordinatorFactoryComponent>())
        factory->SubscribeToScoreUpdates(task.ScoreType, task.Difficulty, task.Progress,
                                         Delegate(&task, &DailySpecialTask::OnScoreUpdateCallback));
}

void DailySpecialGemModel::OnTaskScoreUpdated(DailySpecialTask &task) {
    auto *tracking = GetComponent<DailySpecialGemTracking>();
    // Testing the updated task first leaves this report to an update of a finished task, when no
    // other is still open.
    if (tracking && task.IsComplete() && AllTaskCompleted())
        tracking->TrackAllTasksCompleted();
    PersistDailySpecialTasksProgress(!tracking ? Action()
                                     : task.IsComplete()
                                         ? Action(tracking, &DailySpecialGemTracking::TrackTaskCompleted)
                                         : Action(tracking, &DailySpecialGemTracking::TrackTaskProgressed));
}

// Saves once per frame. Later calls in the same frame return at once, but their progress isn't
// lost, because TasksToSave runs only when the frame ends. An empty list isn't saved, so it can't
// replace stored tasks.
void DailySpecialGemModel::PersistDailySpecialTasksProgress(Action onComplete) {
    if (!tasksSave.IsOver() || Tasks.empty())
        return;
    tasksSave = Services::Async()->AtEndOfFrame({this, [this, onComplete] {
                                                     // Cleared first, so that the calls below already
                                                     // find no save pending and may schedule a new one or
                                                     // load tasks.
                                                     tasksSave = {};
                                                     SetStateData(TASKS, TasksToSave());
                                                     onComplete();
                                                 }});
}

Dictionary DailySpecialGemModel::TasksToSave() const {
    const Dictionary tasks;
    for (const DailySpecialTaskPtr &task : Tasks)
        tasks.Set(ToText(task->Id), task->ToDictionary());
    return tasks;
}

void DailySpecialGemModel::DebugSaveProgress() {
    // The subscriptions are renewed after the save, so that they start from the changed progress.
    PersistDailySpecialTasksProgress(Delegate(this, &DailySpecialGemModel::InitializeProgressCoordinatorSelector));
    if (const auto *layer = GetComponent<DailySpecialGemStandardizedEventLayer>())
        layer->CalculatePlayerFacingState();
}

// Uses the same test as TryClaimTaskRewards, so the number on the badge is that of the tasks which
// can be claimed.
int32_t DailySpecialGemModel::GetClaimableTaskCount() const {
    return int32_t(std::ranges::count(Tasks, DailySpecialTask::TaskState::Completed, &DailySpecialTask::CurrentState));
}
// Also true if there are no tasks.
bool DailySpecialGemModel::AllTaskCompleted() const {
    return std::ranges::all_of(Tasks, &DailySpecialTask::IsComplete);
}
bool DailySpecialGemModel::HasPlayerMadeNoProgress() const {
    return std::ranges::all_of(Tasks, &DailySpecialTask::HasMadeNoProgress);
}

// --- Claiming ---

std::string DailySpecialGemModel::PrizeIdOf(const DailySpecialTask &task) { return "task-" + ToText(task.Id); }

// Pays for a completed task and marks it as claimed; in other states it returns false. A task
// without rewards is logged but still goes through the payment and the mark, as it would otherwise
// keep the event from closing. A null task is logged and gives true.
bool DailySpecialGemModel::TryClaimTaskRewards(DailySpecialTask *task) {
    if (task && task->CurrentState() != DailySpecialTask::TaskState::Completed)
        return false;
    const std::string name = task ? task->GetRewardIDs() : "";
    if (!task || task->Rewards.empty())
        TypedLogger().Error("DailySpecials task {0} had no rewards to claim. Finalizing regardless.", name);
    if (!task)
        return true;
    // The same seed with which the task's row has shown the rewards.
    const int32_t seed = RewardSeed({name});
    // If the payment fails, the task stays unmarked and can be claimed again.
    if (!Pay(PrizeIdOf(*task), task->Rewards, seed))
        return false;
    // The mark has to be set before TryForceRewarded, which acts only when no claimable task is
    // left.
    task->RewardClaimed = true;
    if (auto *tracking = GetComponent<DailySpecialGemTracking>())
        tracking->TrackUserRewardClaim();
    PersistDailySpecialTasksProgress();
    TryForceRewarded();
    return true;
}

bool DailySpecialGemModel::TryClaimAllTaskRewards() {
    bool hasClaimed = false;
    // Goes through a copy of the list, since a claim can close the event and refresh the models. A
    // task that can't be claimed doesn't stop the others.
    for (const DailySpecialTaskPtr &task : std::vector(Tasks))
        hasClaimed |= TryClaimTaskRewards(task.get());
    if (auto *tracking = GetComponent<DailySpecialGemTracking>(); hasClaimed && tracking)
        tracking->TrackRewardsForceClaim();
    return hasClaimed;
}

// --- End of the event ---

void DailySpecialGemModel::Warn(std::string_view failed) const {
    TypedLogger().Warn("DailySpecialGemModel {0}", failed);
}

void DailySpecialGemModel::CheckTimeRemaining() {
    if (TimeLeft() > 0)
        return;
    // Leaving the ticker first makes the steps below run once and not every second.
    SecondTicker::Leave({this, &DailySpecialGemModel::CheckTimeRemaining});
    UnsubscribeFromScores();
    // TryForceRewarded acts only on a completed event, so one still in progress is completed first
    // and the call follows on success.
    if (GemUserEvent()->State == GemUserEventState::InProgress)
        Client().Complete(*this, Delegate(this, &DailySpecialGemModel::TryForceRewarded),
                          {this, [this] { Warn("OnCompleteFail"); }});
    else
        TryForceRewarded();
}

// Called at the end of the time and after each claim, so the last of them closes the event. With
// two tasks to claim on a completed event, the first claim leaves one and nothing happens; the
// second leaves none and the request is sent.
void DailySpecialGemModel::TryForceRewarded() {
    if (GemUserEvent()->State == GemUserEventState::Completed && GetClaimableTaskCount() == 0)
        Client().ForceRewarded(*this, Delegate(this, &DailySpecialGemModel::OnForceRewarded),
                               {this, [this] { Warn("OnForceRewardedFail"); }});
}

void DailySpecialGemModel::OnForceRewarded() {
    if (const ServiceRef<IEventModelInstanceManager> events; events)
        events->RefreshEventModelInstanceManagers();
}

// --- Popup cooldown ---

int64_t DailySpecialGemModel::TimeCachedNowInMS() { return TimeFormat::NowCached() * 1000; }

bool DailySpecialGemModel::DailySpecialsMainPopupCoolDownOver() const {
    // With the default settings, a popup shown 15 minutes (900,000 ms) ago may open again if
    // something can be claimed, as the limit is then 600,000, but otherwise not before an hour is
    // over. A time equal to the limit isn't enough.
    const auto settings = GetGemEventData<DailySpecialGemCustomData>();
    return TimeSince(LastShownTimeStamp, TimeCachedNowInMS()) >
           (GetClaimableTaskCount() ? settings.MaxMEPCoolDownCompleteMS : settings.MaxMEPCoolDownDefaultMS);
}

void DailySpecialGemModel::Describe(TypeDescription<DailySpecialGemModel> type) {
    // The keys have to match the data: "bucketSeperationLevelWinCaps" is required under this
    // spelling by DailySpecialGemCustomData too.
    type.Base<AbstractGemModel>().Mark(EventSettings()
                                           .Reads<DailySpecialGemCustomData>()
                                           .Has<Dictionary>("progressCoordinatorConfig", ProgressCoordinatorSettings())
                                           .Has<List>("bucketSeperationLevelWinCaps"));
}
DESCRIBED_TYPE(DailySpecialGemModel, "Tarrowby.DailySpecialGemModel")

}
