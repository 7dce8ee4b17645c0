/*
 * Answers a slot's manager with the template configured for its location, provided that the event
 * agrees. The lookup in objectData comes first and ShouldProvideAssetForManager second; subclasses
 * can narrow that second step, with ActiveModel and IsBannerOfOffer as helpers.
 */
#include "Game/EventKit/Components/EventBindableObjectComponent.h"

#include "Game/EventKit/Level/DesperateBuyPopupsBannerManager.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The model is held by a plain pointer and isn't deleted here.
EventBindableObjectComponent::~EventBindableObjectComponent() = default;

std::optional<WeakReference>
EventBindableObjectComponent::TryGetModelBindableObjectWeakRef(const ModelBindableObjectManager &manager) {
    std::optional<WeakReference> found;
    for (const EventBindableObjectData &data : objectData)
        if (std::ranges::count(data.Locations, manager.Location()) > 0)
            found = data.ObjectWeakRef;
    // ShouldProvideAssetForManager is called only if needed, since it may start the event.
    return found && ShouldProvideAssetForManager(manager) ? found : std::nullopt;
}

// The default treats all managers alike. ActiveModel also gives null when no model has been set,
// so the answer is then false.
bool EventBindableObjectComponent::ShouldProvideAssetForManager(const ModelBindableObjectManager &manager) const {
    return ActiveModel<Norvex::IEventModel>() != nullptr;
}

bool EventBindableObjectComponent::IsBannerOfOffer(const ModelBindableObjectManager &manager) {
    // A manager of another class gives null here, so the location alone isn't enough.
    const auto *banners = dynamic_cast<const DesperateBuyPopupsBannerManager *>(&manager);
    return manager.Location() == BindableObjectLocation::DB_BANNER && banners && banners->IsOffering();
}

void EventBindableObjectComponent::EventBindableObjectData::Describe(TypeDescription<EventBindableObjectData> type) {
    type.Fields<&EventBindableObjectData::ObjectWeakRef, &EventBindableObjectData::Locations>();
}
void EventBindableObjectComponent::Describe(TypeDescription<EventBindableObjectComponent> type) {
    type.Base<DataAsset>().Fields<&EventBindableObjectComponent::objectData>();
}

DESCRIBED_TYPE(EventBindableObjectComponent, "Tarrowby.EventBindableObjectComponent")

}
