#pragma once

#include "BoardPowers/Modules/PowerModule.h"

#include "Engine/Services/EventBroker.h"

namespace BoardPowers {

// The events of a power, by which its actions and views communicate.
class EventsModule final : public PowerModule, public Norvex::IEventBroker {
public:
    using PowerModule::PowerModule;

    // Calls the event's handlers with the value, and those of OnAnyEvent without it.
    void HandleEvent(const Norvex::EventDefinition &definition, const Value &value = {}) {
        IEventBroker::HandleEvent(definition, value, {});
    }

    // From now on this module receives all events of the view.
    void RegisterView(Norvex::View &view);
    void UnregisterView(Norvex::View &view);
};

}
