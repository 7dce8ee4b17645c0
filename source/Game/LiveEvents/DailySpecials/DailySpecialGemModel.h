#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialTask.h"
#include "Game/LiveEvents/DailySpecials/IDailySpecialsModels.h"
#include "Game/Store/IPurchaseContext.h"

namespace Tarrowby {

// The daily tasks (content/events/daily-tasks): a few at a time, which the player works at alongside and claims one by
// one. The device draws them and keeps them in the event's state. When the time is up the event is completed, and it
// stays until nothing is left to claim.
//
// Its components are a DailySpecialTasksComponent, a ProgressCoordinatorFactoryComponent that counts for the tasks, a
// DailySpecialGemStandardizedEventLayer and a DailySpecialGemTracking; the last two may be missing.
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
    // For which players the tasks were drawn.
    int32_t CurrentBucketIndex = 0;

    // --- What the tasks have come to ---

    int32_t GetClaimableTaskCount() const override;
    // These also hold without any task.
    bool AllTaskCompleted() const;
    bool HasPlayerMadeNoProgress() const;
    void OnTaskScoreUpdated(DailySpecialTask &task);
    // Once for each frame, at its end. What comes after that is dropped where the frame has a save already.
    void PersistDailySpecialTasksProgress(Action onComplete = {});

    // Whether its rewards have reached the player, whatever the event's own record says.
    bool HasPaidTask(const DailySpecialTask &task) const { return HasPaid(PrizeIdOf(task)); }
    // False for one that is not complete, or claimed already.
    bool TryClaimTaskRewards(DailySpecialTask *task);
    // False where there was nothing to claim.
    bool TryClaimAllTaskRewards() override;

    // --- Its popup that comes by itself ---

    // In Unix milliseconds; 0 until this session has shown it.
    int64_t LastShownTimeStamp = 0;
    bool DailySpecialsMainPopupCoolDownOver() const;
    void SetLastDailySpecialsMainPopupTimeStamp() { LastShownTimeStamp = TimeCachedNowInMS(); }
    static int64_t TimeCachedNowInMS();

    // It has never been started, and could be.
    bool PrerequisiteComplete() const;
    // The badge has told that there are new tasks.
    bool SeenMapBadgeStartedAnim() const { return GetStateData<bool>(SEEN_MAP_BADGE_STARTED_ANIM, false); }
    void SetSeenMapBadgeStartedAnim(bool value) { SetStateData(SEEN_MAP_BADGE_STARTED_ANIM, value); }
    // Or none.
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
