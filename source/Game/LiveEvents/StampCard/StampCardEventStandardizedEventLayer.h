#pragma once

#include "Engine/LiveEvents/EventLayers.h"
#include "Foundation/Asset.h"

namespace Tarrowby {

class StampCardEventGemModel;

// The component that lets the stamp card be started and ended like other events. CurrentState() never changes, since
// the card itself shows the player's progress.
class StampCardEventStandardizedEventLayer final : public DataAsset,
                                                   public virtual Norvex::IStandardizedEventLayer,
                                                   public Norvex::IEventModelHolder {
public:
    // Null if the event that was set is no stamp card.
    Norvex::IEventModel *EventModel() const override;
    void SetEventModel(Norvex::IEventModel *model) override;

    Norvex::PlayerFacingStates CurrentState() const override { return internalPlayerFacingState; }
    void InvokeStateChanged() { RaiseStateChanged(); }
    bool IsOnLowTime() const override { return false; }

    // Marks the event as started, once and for all.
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
