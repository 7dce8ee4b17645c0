/*
 * Decides whether an event popup's configuration can be used, by looking its event up in the event
 * manager, and makes configurations for single events from an asset.
 */
#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

bool EventPopupConfig::Valid() const {
    const ServiceRef<IEventModelManager> events;
    // An empty ID passes without a lookup. With an ID, a missing manager counts the same as a
    // missing event.
    return ID.empty() || (events && events->GetEventById(ID));
}

bool EventPopupConfig::IsEventUnderAgeSafe() const {
    const ServiceRef<IEventModelManager> events;
    // The cast gives null both for a missing event and for one without the IUnderAgeSafe
    // interface, and either leads to false.
    const auto event = events ? dynamic_cast<const IUnderAgeSafe *>(events->GetEventById(ID)) : nullptr;
    return event && event->IsUnderAgeSafe();
}

std::shared_ptr<EventPopupConfig> EventPopupTemplate::InstanceFor(std::string eventId) const {
    // The asset is copied first because EventConfig returns a shared pointer to what the asset
    // holds; writing the ID there would change it for other users of the asset.
    const std::shared_ptr<EventPopupConfig> config = CopyOf(*this)->EventConfig();
    config->ID = std::move(eventId);
    return config;
}

void EventPopupConfig::Describe(TypeDescription<EventPopupConfig> type) {
    type.Base<PopupConfig>().State<&EventPopupConfig::ID>("ID");
}
DESCRIBED_TYPE(EventPopupConfig, "Tarrowby.EventPopupConfig")

void EventPopupTemplate::Describe(TypeDescription<EventPopupTemplate> type) { type.Base<ScriptablePopupConfig<>>(); }
// The described name follows the alias ScriptableEventPopupConfig, which stands for this class
// when it is given no type.
DESCRIBED_TYPE(EventPopupTemplate, "Tarrowby.ScriptableEventPopupConfig")

}
