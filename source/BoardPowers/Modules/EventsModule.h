#pragma once

#include "BoardPowers/Modules/PowerModule.h"

#include "Engine/Services/EventBroker.h"

namespace BoardPowers {

// Where a power's actions and views tell each other what happens.
class EventsModule final : public PowerModule, public Norvex::IEventBroker {
public:
    using PowerModule::PowerModule;

    // Whoever listens to any event learns which one it was, not its value.
    void HandleEvent(const Norvex::EventDefinition &definition, const Value &value = {}) {
        IEventBroker::HandleEvent(definition, value, {});
    }

    // From here on all events of the view, if it raises any, reach this power.
    void RegisterView(Norvex::View &view);
    void UnregisterView(Norvex::View &view);
};

}
