/*
 * Connects views to a power's events by subscribing the module's HandleEvent to each view's event
 * broker. Views without a broker are skipped.
 */
#include "BoardPowers/Modules/EventsModule.h"

#include "Engine/UI/Views/View.h"
#include "Foundation/Describe.h"

namespace BoardPowers {

void EventsModule::RegisterView(Norvex::View &view) {
    if (auto *broker = view.GetComponent<Norvex::EventBroker>())
        broker->OnAnyEvent.Add(Delegate(this, &EventsModule::HandleEvent));
}

void EventsModule::UnregisterView(Norvex::View &view) {
    // Must name the same object and method as RegisterView for the handler to be found.
    if (auto *broker = view.GetComponent<Norvex::EventBroker>())
        broker->OnAnyEvent.Remove(Delegate(this, &EventsModule::HandleEvent));
}

DESCRIBED_TYPE(PlainPowerModuleDefinition<EventsModule>, "BoardPowers.EventsModuleDefinition")

}
