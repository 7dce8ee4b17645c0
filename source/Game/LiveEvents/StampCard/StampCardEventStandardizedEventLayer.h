#pragma once

#include "Engine/LiveEvents/EventLayers.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

class StampCardEventGemModel;

// A component of the stamp card through which it is started and ended as other events are. Its state towards the player
// is always the one that designers set: what stands on the card says all.
class StampCardEventStandardizedEventLayer final : public DataAsset,
                                                   public virtual Norvex::IStandardizedEventLayer,
                                                   public Norvex::IEventModelHolder {
public:
    // None for any other event.
    Norvex::IEventModel *EventModel() const override;
    void SetEventModel(Norvex::IEventModel *model) override;

    Norvex::PlayerFacingStates CurrentState() const override { return internalPlayerFacingState; }
    void InvokeStateChanged() { RaiseStateChanged(); }
    bool IsOnLowTime() const override { return false; }

    // From then on the event has been started once and for all.
    void StartEvent() override;
    bool EventWasStarted() const;
    void SetEventWasStarted(bool value);
    bool MustPopOnActivate() const override { return false; }
    bool MustPopOnDeactivate() const override { return false; }

    void TerminateEvent() override;
    bool IsTerminated() const { return isTerminated; }
    bool HasTerminationBlockers() const override { return false; }

    static void Describe(TypeDescription<StampCardEventStandardizedEventLayer> type);

private:
    StampCardEventGemModel *stampCard = nullptr;
    Norvex::PlayerFacingStates internalPlayerFacingState = Norvex::PlayerFacingStates::START;
    bool isTerminated = false;
};

}
