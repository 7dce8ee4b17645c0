#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"

#include "Engine/LiveEvents/IPvpStandardizedEventLayer.h"

namespace Tarrowby {

// Tells the phase of a contest as the player sees it, such as PROGRESS or CLAIM. Subclasses work out the phase, and
// when the contest's popup opens by itself. The contest never ends before its time, and its model pays the prizes.
class GemPvpStandardizedEventLayer : public DataAsset,
                                     public Norvex::IPvpStandardizedEventLayer,
                                     public IStandardizedState,
                                     public IStandardizedEventConfig,
                                     public Norvex::IEventModelHolder {
public:
    static constexpr int64_t ThirtyMinutesInMilliseconds = 1'800'000;

    Norvex::IEventModel *EventModel() const override { return model; }
    void SetEventModel(Norvex::IEventModel *newModel) override;

    // Works out the current state, and announces a change.
    Norvex::PlayerFacingStates CurrentState() const override;
    void StartEvent() override;
    bool MustPopOnDeactivate() const override { return false; }
    // True in the event's last quarter, but for half an hour at most.
    bool IsOnLowTime() const override;

    bool HasFinalRewardPendingClaim() const override;
    bool ClaimFinalReward() override;
    void TerminateEvent() override {}
    bool HasTerminationBlockers() const override { return false; }

    bool EventWasStarted() const override;
    void SetEventWasStarted(bool value) override;
    // Not saved.
    bool IsTerminated() const override { return isTerminated; }
    void SetIsTerminated(bool value) override { isTerminated = value; }
    int32_t TerminateLevelsPlayed() const override { return terminateLevelsPlayed; }
    void SetTerminateLevelsPlayed(int32_t value) override { terminateLevelsPlayed = value; }
    bool PendingAutoPopOnEndState() const override { return pendingAutoPopOnEndState; }
    void SetPendingAutoPopOnEndState(bool value) override { pendingAutoPopOnEndState = value; }

    int32_t LevelsToTerminate() const override { return 0; }
    int64_t TimeToTerminateMax() const override { return 0; }
    int64_t TimeToTerminateInPlay() const override { return 0; }
    bool AutoPopupOnActivate() const override { return Setting<bool>("autoPopOnActivate"); }
    bool AutoPopupOnDeactivate() const override { return Setting<bool>("autoPopOnDeactivate"); }

    static void Describe(TypeDescription<GemPvpStandardizedEventLayer> type);

protected:
    // nullopt keeps the current state.
    virtual std::optional<Norvex::PlayerFacingStates> CalculatePlayerFacingState() const = 0;
    // The state of an event that is over: CLAIM while the prize waits, otherwise END.
    Norvex::PlayerFacingStates ClaimOrEnd() const;
    void RefreshPlayerFacingState();

    AbstractGemModel *Model() const { return model; }
    // Returns a setting of the event; an empty value if there is no model.
    template <typename T>
    T Setting(std::string_view name) const {
        return model ? model->ConfigData<T>(name, T()) : T();
    }

private:
    // The model owns this component.
    AbstractGemModel *model = nullptr;
    Norvex::PlayerFacingStates internalPlayerFacingState = Norvex::PlayerFacingStates::START;
    bool isTerminated = false;
    int32_t terminateLevelsPlayed = 0;
    bool pendingAutoPopOnEndState = false;
};

}
