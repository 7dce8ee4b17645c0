#pragma once

#include "Game/EventKit/FakeEvents.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"

#include "Engine/Services/Services.h"

namespace Tarrowby {

// Starts an event that fills every slot: each place on a screen where events may show something.
inline void StartEventThatFillsEverySlot() {
    struct Event : FakeEventModel, Target {};
    struct Supplier : DataAsset, IModelBindableObjectSupplier {
        std::string Id() const override { return "dummy"; }
        std::optional<WeakReference> TryGetModelBindableObjectWeakRef(const ModelBindableObjectManager &) override {
            return WeakReference("events/shared/level/OnWin");
        }
    };
    const auto events = std::make_shared<FakeEventModelManager>();
    events->Add<Event>("dummy").components.push_back(CreateAsset<Supplier>());
    Norvex::Services::Container().BindInstance<Norvex::IEventModelManager>(events);
}

// The locations of the slots that show something.
inline std::vector<BindableObjectLocation> FilledSlotsOf(const Component &screen) {
    std::vector<BindableObjectLocation> filled;
    for (const auto *slot : screen.GetComponentsInChildren<ModelBindableObjectManager>()) {
        if (slot->ActiveObjectCount() > 0)
            filled.push_back(slot->Location());
    }
    return filled;
}

}
