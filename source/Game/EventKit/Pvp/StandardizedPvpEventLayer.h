#pragma once

#include "Game/EventKit/IEventTraits.h"
#include "Game/EventKit/Pvp/BasicPVPModel.h"

#include "Engine/LiveEvents/IPvpStandardizedEventLayer.h"
#include "Engine/Services/BusHandlers.h"
#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

class BasePVPTracking;
class PvpTerminationControl;
class StandardizedBasePvpState;

// The settings of a standardized competition, from its data. Without data, all are 0.
class StandardizedPvpConfig final : public IStandardizedEventConfig, public Norvex::IFromObject {
public:
    int32_t LevelsToTerminate() const override { return levelsToTerminate; }
    int64_t TimeToTerminateMax() const override { return timeToTerminateMax; }
    int64_t TimeToTerminateInPlay() const override { return timeToTerminateInPlay; }
    bool AutoPopupOnActivate() const override { return autoPopOnActivate; }
    bool AutoPopupOnDeactivate() const override { return autoPopOnDeactivate; }

    void FromObject(const Value &value) override;

private:
    int32_t levelsToTerminate = 0;
    int64_t timeToTerminateMax = 0;
    int64_t timeToTerminateInPlay = 0;
    bool autoPopOnActivate = false;
    bool autoPopOnDeactivate = false;
};

// A component that makes a competition standardized: the player decides to join, claims his prize himself, and the
// competition is removed some time after its end. The event needs "std" in its data, and the model a
// StandardizedBasePvpState; with any other state the competition is over before it begins.
class StandardizedPvpEventLayer final : public DataAsset,
                                        public Norvex::IPvpStandardizedEventLayer,
                                        public Norvex::IEventModelHolder {
public:
    static constexpr int64_t ThirtyMinutesInMilliseconds = 1'800'000;

    StandardizedPvpEventLayer();
    ~StandardizedPvpEventLayer() override;

    Norvex::IEventModel *EventModel() const override { return basicPvpModel; }
    void SetEventModel(Norvex::IEventModel *model) override;

    Norvex::PlayerFacingStates CurrentState() const override { return currentState; }
    const StandardizedPvpConfig &Config() const { return config; }
    // Lets the player join: asks the backend to put him into a group.
    void StartEvent() override;
    // Whether the request to join is still under way. Once it is over, CurrentState tells whether the player has
    // joined.
    bool IsStarting() const { return isStarting; }
    // True until the player knows of the competition, even if he has joined it by playing a level.
    bool MustPopOnActivate() const override;
    void MarkAsKnown() override;
    bool MustPopOnDeactivate() const override;
    // True in the event's last quarter, but for half an hour at most.
    bool IsOnLowTime() const override;

    bool HasFinalRewardPendingClaim() const override;
    bool ClaimFinalReward() override;
    void TerminateEvent() override;
    bool HasTerminationBlockers() const override { return HasFinalRewardPendingClaim(); }
    // Reports the competition's progress to analytics.
    void DispatchTaskUpdate();

    static void Describe(TypeDescription<StandardizedPvpEventLayer> type);

private:
    void OnGroupComplete(Norvex::PVPControllerGetGroupComplete &event);
    void OnGroupFailed(Norvex::PVPControllerGetGroupFailed &event);
    void OnFinalClaimCalled(Norvex::StandardizedPvpFinalCalledClaimSuccessfully &event);
    // Asks the backend to work out the prize as soon as the time is over.
    Routine CheckRewardOnExpire();
    const Norvex::FinalReward *OwnFinalReward() const;
    Norvex::PlayerFacingStates CalculateState() const;
    void CheckStateChange();

    // The model owns this component.
    BasicPVPModel *basicPvpModel = nullptr;
    // Null if the model has a state of another class.
    StandardizedBasePvpState *state = nullptr;
    StandardizedPvpConfig config;
    std::unique_ptr<PvpTerminationControl> terminationControl;
    Routine checkRewardOnExpireRoutine;
    Norvex::PlayerFacingStates currentState = Norvex::PlayerFacingStates::END;
    bool isStarting = false;
    // Whether the prize was claimed since the app was started: the backend may not know it yet.
    bool claimedPendingFinalReward = false;
    Norvex::BusHandlers handlers;
};

}
