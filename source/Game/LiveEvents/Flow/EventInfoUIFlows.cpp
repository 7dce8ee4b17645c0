/*
 * Queues the info popup of an event, and in one variant asks for the pre-level popup afterwards.
 * The derived flows share the base's CreateQueue, which adds nothing if the event is missing or
 * inactive.
 */
#include "Game/LiveEvents/Flow/EventInfoUIFlows.h"

#include "Game/Events/MapEvents.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void BaseEventInfoUIFlow::CreateQueue() {
    if (EventModel() && EventModel()->IsActive())
        EnqueueCopyOf(infoPopupConfig);
}

// The base's exit runs first, so the request goes out after this flow's own ending. It doesn't
// check whether an info popup was queued.
void DefaultEventStandaloneInfoToPreLevelUIFlow::Exit() {
    DefaultEventStandaloneInfoUIFlow::Exit();
    Norvex::Services::Event()->Dispatch<RequestPreLevelPopup>();
}

void BaseEventInfoUIFlow::Describe(TypeDescription<BaseEventInfoUIFlow> type) {
    type.Base<EventPopupUIFlow>().Field<&BaseEventInfoUIFlow::infoPopupConfig>("infoPopupConfig");
}
void DefaultEventStandaloneInfoUIFlow::Describe(TypeDescription<DefaultEventStandaloneInfoUIFlow> type) {
    type.Base<BaseEventInfoUIFlow>();
}
void DefaultEventStandaloneInfoToPreLevelUIFlow::Describe(
    TypeDescription<DefaultEventStandaloneInfoToPreLevelUIFlow> type) {
    type.Base<DefaultEventStandaloneInfoUIFlow>();
}
DESCRIBED_TYPE(BaseEventInfoUIFlow, "Tarrowby.BaseEventInfoUIFlow")
DESCRIBED_TYPE(DefaultEventStandaloneInfoUIFlow, "Tarrowby.DefaultEventStandaloneInfoUIFlow")
DESCRIBED_TYPE(DefaultEventStandaloneInfoToPreLevelUIFlow, "Tarrowby.DefaultEventStandaloneInfoToPreLevelUIFlow")

}
