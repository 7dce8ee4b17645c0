#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

class ITreasureHuntGEMModel : public virtual Norvex::IEventModel {
public:
    // Whether the player has reached the goal in time, and the popup hasn't shown this yet.
    virtual bool HasWon() const = 0;
    virtual int64_t GetTimeLeftInGoalWindow() const = 0;
    virtual bool AutoPopupOnWin() const = 0;
};

class ITreasureHuntV2GemModel : public virtual Norvex::IEventModel, public virtual Norvex::IPlayerFacingStateProvider {
public:
    virtual bool ShowClaimPopup() const = 0;
    // Whether the player has begun any of the event's tasks.
    virtual bool EventWasStarted() const = 0;

    // Whether the event's content is on the device.
    virtual bool FeatureServiceReady() const { return true; }
    virtual bool EventComplete() const { return false; }
    // Rises with each task, so that views forget what they have shown of the last one.
    virtual int32_t ResetIndex() const { return 0; }
    virtual void RefreshMapMarker() const {}
    // The levels that were won for the current task, and the number that it needs.
    virtual int32_t Score() const { return 0; }
    virtual int32_t Goal() const { return 1; }
    int32_t ChestIndex() const { return ChestIndexFromTaskIndex(CurrentTaskIndex()); }
    virtual Norvex::RewardModels RewardsFromTaskIndex(int32_t) const { return {}; }
    // The current task. It asks for some wins within a window of time, of which GoalWindowTimeLeft milliseconds are
    // left.
    virtual int32_t CurrentTaskIndex() const = 0;
    virtual int32_t ChestIndexFromTaskIndex(int32_t taskIndex) const = 0;
    virtual int32_t LevelsLeft() const = 0;
    virtual int64_t GoalWindowTimeLeft() const = 0;
    virtual std::string TaskTimerText() const = 0;
    virtual EventTaskState TaskState() const { return EventTaskState::Invalid; }
    // The time left of the whole event.
    virtual std::string TimerText() const { return {}; }
    virtual bool IsGoalCompletable() const = 0;
    virtual bool CanCompleteGoalInLevelAfterExpiration() const = 0;

    // The conditions under which a level shows a timer. The limits for levels and tier only apply if they are above 0,
    // the limit for the time if it isn't negative.
    virtual bool InLevelTimerEnabled() const = 0;
    virtual int32_t InLevelTimerMaxLevelsLeft() const = 0;
    virtual int32_t InLevelTimerMinTier() const = 0;
    virtual int64_t InLevelTimerMaxTimeLeftMs() const = 0;
    virtual bool DbBannerEnabled() const = 0;
};

}
