#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialTask.h"
#include "Game/LiveEvents/DailySpecials/IDailySpecialsModels.h"
#include "Game/Store/IPurchaseContext.h"

namespace Tarrowby {

// The daily tasks (content/events/daily-tasks): a few tasks side by side, each with its own rewards. The device chooses
// the tasks at random and keeps them in the event's state. When the time is up the event is completed, but it stays
// until nothing is left to claim.
//
// Its components are a DailySpecialTasksComponent, a ProgressCoordinatorFactoryComponent that counts for the tasks, and
// optionally a DailySpecialGemStandardizedEventLayer and a DailySpecialGemTracking.
class DailySpecialGemModel final : public AbstractGemModel,
                                   public virtual IDailySpecialGemModel,
                                   public IAlternateSourceID {
public:
    static constexpr std::string_view PROGRESS_COORDINATOR_CONFIG = "progressCoordinatorConfig";
    static constexpr std::string_view SEEN_MAP_BADGE_STARTED_ANIM = "seenMapBadgeStartedAnim";
    static constexpr std::string_view TASKS = "tasks";
    static constexpr std::string_view CURRENT_BUCKET_INDEX = "currentBucketIndex";

    void Initialize(UserEvent userEvent) override;
    void Activate() override;
    void Refresh() override;
    void Dispose() override;

    FeaturedEventType IsFeatured() const override { return FeaturedEventType::Badge; }
    std::string AlternateID() const override { return GemUserEvent()->Id; }

    std::vector<DailySpecialTaskPtr> Tasks;
    // The index of the bucket from which the tasks were drawn.
    int32_t CurrentBucketIndex = 0;

    // --- Progress of the tasks ---

    int32_t GetClaimableTaskCount() const override;
    // Whether every task is complete, and whether none has progressed. Both are true if there is no task.
    bool AllTaskCompleted() const;
    bool HasPlayerMadeNoProgress() const;
    void OnTaskScoreUpdated(DailySpecialTask &task);
    // Saves once at the end of the frame. While a save is waiting, further calls are ignored, and their callbacks are
    // never called.
    void PersistDailySpecialTasksProgress(Action onComplete = {});

    // Whether the task's rewards have reached the player, whatever the event's own record says.
    bool HasPaidTask(const DailySpecialTask &task) const { return HasPaid(PrizeIdOf(task)); }
    // False for a task that is not complete, or claimed already.
    bool TryClaimTaskRewards(DailySpecialTask *task);
    // False where there was nothing to claim.
    bool TryClaimAllTaskRewards() override;

    // --- The popup that comes by itself ---

    // When the popup was last shown, in Unix milliseconds; 0 if this session hasn't shown it yet.
    int64_t LastShownTimeStamp = 0;
    bool DailySpecialsMainPopupCoolDownOver() const;
    void SetLastDailySpecialsMainPopupTimeStamp() { LastShownTimeStamp = TimeCachedNowInMS(); }
    static int64_t TimeCachedNowInMS();

    // In spite of its name: true if the event is still locked and was never started.
    bool PrerequisiteComplete() const;
    // True once the badge has told that there are new tasks.
    bool SeenMapBadgeStartedAnim() const { return GetStateData<bool>(SEEN_MAP_BADGE_STARTED_ANIM, false); }
    void SetSeenMapBadgeStartedAnim(bool value) { SetStateData(SEEN_MAP_BADGE_STARTED_ANIM, value); }
    // May be null.
    Dictionary ProgressCoordinatorConfig() const;

    // --- For testers ---

    void RegisterProgressCoordinator(DailySpecialTask &task);
    void DebugSaveProgress();

    static void Describe(TypeDescription<DailySpecialGemModel> type);

protected:
    void InitializeComponents() override;

private:
    static std::string PrizeIdOf(const DailySpecialTask &task);
    void InitializeProgressCoordinatorSelector();
    void UnsubscribeFromScores() const;
    Dictionary TasksToSave() const;
    void FollowTasks();
    void CheckTimeRemaining();
    void TryForceRewarded();
    void OnForceRewarded();
    void Warn(std::string_view failed) const;

    bool areComponentsInitialized = false;
    Routine tasksSave;
};

}
