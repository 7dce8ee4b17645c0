/*
 * Queues an event's info popup, and adds side effects at the end of some flows. The shared base
 * fills the queue in CreateQueue, while subclasses override Exit to record that the introduction
 * was shown or to ask for the next level's card.
 */
#include "Game/EventKit/Flow/EventInfoUIFlows.h"

#include "Game/EventKit/Popups/IEventPopupTraits.h"
#include "Game/Events/MapEvents.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void BaseEventInfoUIFlow::CreateQueue() {
    // An event that is missing or no longer active leaves the queue empty.
    if (EventModel() && EventModel()->IsActive())
        Enqueue(InfoPopupConfig());
}

bool DefaultEventActivateUIFlow::CanBegin() const {
    const auto event = ModelAs<IActivationEventModel>();
    // Also false if the model isn't an IActivationEventModel.
    return event && !event->HasShownActivationUi();
}

void DefaultEventActivateUIFlow::Exit() {
    // The mark is set at the end of the flow, and before the base class's Exit, so that anything
    // which that call sets off already finds CanBegin false.
    if (const auto event = ModelAs<IActivationEventModel>())
        event->SetHasShownActivationUi(true);
    BaseEventInfoUIFlow::Exit();
}

void DefaultEventStandaloneInfoToPreLevelUIFlow::Exit() {
    DefaultEventStandaloneInfoUIFlow::Exit();
    // Sent after the base class's Exit, so this flow's own ending has run before handlers react to
    // the request.
    Norvex::Services::Event()->Dispatch<RequestPreLevelPopup>();
}

void BaseEventInfoUIFlow::Describe(TypeDescription<BaseEventInfoUIFlow> type) {
    type.Base<EventPopupUIFlow>().Fields<&BaseEventInfoUIFlow::infoPopupConfig>();
}
void DefaultEventInfoUIFlow::Describe(TypeDescription<DefaultEventInfoUIFlow> type) {
    type.Base<BaseEventInfoUIFlow>();
}
void DefaultEventActivateUIFlow::Describe(TypeDescription<DefaultEventActivateUIFlow> type) {
    type.Base<BaseEventInfoUIFlow>();
}
void DefaultEventStandaloneInfoUIFlow::Describe(TypeDescription<DefaultEventStandaloneInfoUIFlow> type) {
    type.Base<BaseEventInfoUIFlow>();
}
void DefaultEventStandaloneInfoToPreLevelUIFlow::Describe(
    TypeDescription<DefaultEventStandaloneInfoToPreLevelUIFlow> type) {
    type.Base<DefaultEventStandaloneInfoUIFlow>();
}
DESCRIBED_TYPE(BaseEventInfoUIFlow, "Tarrowby.BaseEventInfoUIFlow")
DESCRIBED_TYPE(DefaultEventInfoUIFlow, "Tarrowby.DefaultEventInfoUIFlow")
DESCRIBED_TYPE(DefaultEventActivateUIFlow, "Tarrowby.DefaultEventActivateUIFlow")
DESCRIBED_TYPE(DefaultEventStandaloneInfoUIFlow, "Tarrowby.DefaultEventStandaloneInfoUIFlow")
DESCRIBED_TYPE(DefaultEventStandaloneInfoToPreLevelUIFlow, "Tarrowby.DefaultEventStandaloneInfoToPreLevelUIFlow")

}
