/*
 * Binds an event manager that reports a given list of sample events, and describes the fields
 * which an event's file can set.
 */
#include "Application/Demo/SampleEvent.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void SampleEvent::BindAll(const std::vector<Ref<SampleEvent>> &events) {
    struct SampleEvents final : IEventModelManager {
        explicit SampleEvents(const std::vector<Ref<SampleEvent>> &events) : events(events) {}
        Events AllEvents() const override {
            Events models;
            // Keeps the order of the list given to BindAll(); an empty list yields no events.
            for (const Ref<SampleEvent> &event : events)
                models.push_back(event.Get());
            return models;
        }
        // A copy, since the manager lives on after BindAll() has returned and the caller's list
        // may be gone.
        const std::vector<Ref<SampleEvent>> events;
    };
    Services::Container().BindInstance<IEventModelManager>(std::make_shared<SampleEvents>(events));
}

void SampleEvent::Describe(TypeDescription<SampleEvent> type) {
    type.Base<AssetComponentHolder>().Fields<&SampleEvent::state, &SampleEvent::minutes, &SampleEvent::progress>();
}
DESCRIBED_TYPE(SampleEvent, "Tarrowby.SampleEvent")

}
