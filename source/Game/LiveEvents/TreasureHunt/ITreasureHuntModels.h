#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

class ITreasureHuntGEMModel : public virtual Norvex::IEventModel {
public:
    // Its state is "Win".
    virtual bool HasWon() const = 0;
    virtual int64_t GetTimeLeftInGoalWindow() const = 0;
    virtual bool AutoPopupOnWin() const = 0;
};

class ITreasureHuntV2GemModel : public virtual Norvex::IEventModel, public virtual Norvex::IPlayerFacingStateProvider {
public:
    virtual bool ShowClaimPopup() const = 0;
    // The flag "eventWasStarted" of its state.
    virtual bool EventWasStarted() const = 0;

    // Its content is on the device.
    virtual bool FeatureServiceReady() const { return true; }
    virtual bool EventComplete() const { return false; }
    // One more with each task: views forget what they have shown of the last one.
    virtual int32_t ResetIndex() const { return 0; }
    virtual void RefreshMapMarker() const {}
    // Levels of the present task: those that are won, and those that are wanted.
    virtual int32_t Score() const { return 0; }
    virtual int32_t Goal() const { return 1; }
    int32_t ChestIndex() const { return ChestIndexFromTaskIndex(CurrentTaskIndex()); }
    virtual Norvex::RewardModels RewardsFromTaskIndex(int32_t) const { return {}; }
    // The present task: so many levels are to be won within a window of time, which is told in milliseconds.
    virtual int32_t CurrentTaskIndex() const = 0;
    virtual int32_t ChestIndexFromTaskIndex(int32_t taskIndex) const = 0;
    virtual int32_t LevelsLeft() const = 0;
    virtual int64_t GoalWindowTimeLeft() const = 0;
    virtual std::string TaskTimerText() const = 0;
    virtual EventTaskState TaskState() const { return EventTaskState::Invalid; }
    // Of the whole event.
    virtual std::string TimerText() const { return {}; }
    virtual bool IsGoalCompletable() const = 0;
    virtual bool CanCompleteGoalInLevelAfterExpiration() const = 0;

    // What it shows in a level. The limits of levels and tier count from 1 on, that of the time from 0.
    virtual bool InLevelTimerEnabled() const = 0;
    virtual int32_t InLevelTimerMaxLevelsLeft() const = 0;
    virtual int32_t InLevelTimerMinTier() const = 0;
    virtual int64_t InLevelTimerMaxTimeLeftMs() const = 0;
    virtual bool DbBannerEnabled() const = 0;
};

}
