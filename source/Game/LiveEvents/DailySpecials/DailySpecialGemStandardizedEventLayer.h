#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

class DailySpecialGemModel;

// Determines which state of the daily tasks the player sees. Even reading CurrentState can raise StateChanged: if the
// state or the number of tasks to claim has changed.
class DailySpecialGemStandardizedEventLayer final : public DataAsset,
                                                    public virtual Norvex::IStandardizedEventLayer,
                                                    public IStandardizedState,
                                                    public IStandardizedEventConfig,
                                                    public Norvex::IEventModelHolder {
public:
    static constexpr int64_t ThirtyMinutesInMilliseconds = 1'800'000;

    Norvex::IEventModel *EventModel() const override;
    // Takes only a DailySpecialGemModel; any other model counts as null. Without a model the state is END.
    void SetEventModel(Norvex::IEventModel *model) override;

    Norvex::PlayerFacingStates CurrentState() const override {
        CalculatePlayerFacingState();
        return state;
    }
    void CalculatePlayerFacingState() const;
    bool HasPendingRewardToClaim() const;
    // True in the last quarter of the event's time, but for half an hour at most. Other events have a limit of 15
    // minutes, but these tasks take longer.
    bool IsOnLowTime() const override;

    void StartEvent() override;
    void TerminateEvent() override;
    bool HasTerminationBlockers() const override { return false; }
    bool MustPopOnActivate() const override;
    bool MustPopOnDeactivate() const override { return false; }

    bool EventWasStarted() const override;
    void SetEventWasStarted(bool value) override;
    // The values below aren't saved.
    bool IsTerminated() const override { return isTerminated; }
    void SetIsTerminated(bool value) override { isTerminated = value; }
    int32_t TerminateLevelsPlayed() const override { return terminateLevelsPlayed; }
    void SetTerminateLevelsPlayed(int32_t value) override { terminateLevelsPlayed = value; }
    bool PendingAutoPopOnEndState() const override { return pendingAutoPopOnEndState; }
    void SetPendingAutoPopOnEndState(bool value) override { pendingAutoPopOnEndState = value; }

    int32_t LevelsToTerminate() const override { return Setting<int32_t>("levelsToTerminate"); }
    int64_t TimeToTerminateMax() const override { return Setting<int64_t>("timeToTerminateMax"); }
    int64_t TimeToTerminateInPlay() const override { return Setting<int64_t>("timeToTerminateInPlay"); }
    bool AutoPopupOnActivate() const override { return Setting<bool>("autoPopOnActivate"); }
    bool AutoPopupOnDeactivate() const override { return Setting<bool>("autoPopOnDeactivate"); }

    static void Describe(TypeDescription<DailySpecialGemStandardizedEventLayer> type);

private:
    // Returns 0 or false for a missing setting.
    template <typename T>
    T Setting(std::string_view name) const;
    // nullopt if the state stays as it is.
    std::optional<Norvex::PlayerFacingStates> NewState() const;
    void Announce(Norvex::PlayerFacingStates newState) const;

    DailySpecialGemModel *dailySpecials = nullptr;
    mutable Norvex::PlayerFacingStates state = Norvex::PlayerFacingStates::START;
    mutable int32_t announcedClaims = 0;
    bool isTerminated = false;
    int32_t terminateLevelsPlayed = 0;
    bool pendingAutoPopOnEndState = false;
};

}
