#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"

#include "Engine/LiveEvents/IPvpStandardizedEventLayer.h"

namespace Tarrowby {

// The base of the components by which contests that are user events show the player one of the standardized states. A
// contest adds which state that is, and when its popup comes by itself. It never ends before its time, and the model
// pays its prizes.
class GemPvpStandardizedEventLayer : public DataAsset,
                                     public Norvex::IPvpStandardizedEventLayer,
                                     public IStandardizedState,
                                     public IStandardizedEventConfig,
                                     public Norvex::IEventModelHolder {
public:
    static constexpr int64_t ThirtyMinutesInMilliseconds = 1'800'000;

    Norvex::IEventModel *EventModel() const override { return model; }
    void SetEventModel(Norvex::IEventModel *newModel) override;

    // As it is now: it tells a change that it notices by this.
    Norvex::PlayerFacingStates CurrentState() const override;
    void StartEvent() override;
    bool MustPopOnDeactivate() const override { return false; }
    // In its last quarter, but for half an hour at most.
    bool IsOnLowTime() const override;

    bool HasFinalRewardPendingClaim() const override;
    bool ClaimFinalReward() override;
    void TerminateEvent() override {}
    bool HasTerminationBlockers() const override { return false; }

    bool EventWasStarted() const override;
    void SetEventWasStarted(bool value) override;
    // Not kept.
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
    // None for what doesn't say, which leaves it as it is.
    virtual std::optional<Norvex::PlayerFacingStates> CalculatePlayerFacingState() const = 0;
    // For an event that is over: the prize may still wait.
    Norvex::PlayerFacingStates ClaimOrEnd() const;
    void RefreshPlayerFacingState();

    AbstractGemModel *Model() const { return model; }
    // The empty value without a model.
    template <typename T>
    T Setting(std::string_view name) const {
        return model ? model->ConfigData<T>(name, T()) : T();
    }

private:
    // It owns this.
    AbstractGemModel *model = nullptr;
    Norvex::PlayerFacingStates internalPlayerFacingState = Norvex::PlayerFacingStates::START;
    bool isTerminated = false;
    int32_t terminateLevelsPlayed = 0;
    bool pendingAutoPopOnEndState = false;
};

}
