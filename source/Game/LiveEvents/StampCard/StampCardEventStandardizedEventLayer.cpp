/*
 * Adapts the stamp card to the interface through which events are started and terminated. Whether
 * the event was started is kept in the card's own state data, so this layer needs SetEventModel
 * first. Termination is a flag of this object alone, and is announced both to the layer's
 * listeners and on the event bus.
 */
#include "Game/LiveEvents/StampCard/StampCardEventStandardizedEventLayer.h"

#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"

#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

IEventModel *StampCardEventStandardizedEventLayer::EventModel() const { return stampCard; }
void StampCardEventStandardizedEventLayer::SetEventModel(IEventModel *model) {
    stampCard = dynamic_cast<StampCardEventGemModel *>(model);
}

void StampCardEventStandardizedEventLayer::StartEvent() { SetEventWasStarted(true); }

bool StampCardEventStandardizedEventLayer::EventWasStarted() const {
    // Without a stamp card the event counts as not started, and SetEventWasStarted does nothing.
    return stampCard && stampCard->GetStateData<bool>(IStandardizedState::EVENT_WAS_STARTED, false);
}
void StampCardEventStandardizedEventLayer::SetEventWasStarted(bool value) {
    if (stampCard)
        stampCard->SetStateData(IStandardizedState::EVENT_WAS_STARTED, value);
}

void StampCardEventStandardizedEventLayer::TerminateEvent() {
    // The flag is set before anyone is told, so a listener that calls TerminateEvent again returns
    // here and the news goes out once.
    if (std::exchange(isTerminated, true))
        return;
    RaiseTerminated();
    Services::Event()->Dispatch<GemModelTerminatedEvent>();
}

void StampCardEventStandardizedEventLayer::Describe(TypeDescription<StampCardEventStandardizedEventLayer> type) {
    type.Base<DataAsset>().Fields<&StampCardEventStandardizedEventLayer::internalPlayerFacingState>();
}
DESCRIBED_TYPE(StampCardEventStandardizedEventLayer, "Tarrowby.StampCardEventStandardizedEventLayer")

}
