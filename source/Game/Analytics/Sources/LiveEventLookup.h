#pragma once

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

// The first live event of a kind, or none.
template <typename Model>
Model *FindEvent() {
    const Norvex::ServiceRef<Norvex::IEventModelManager> events;
    return events ? events->GetFirstEventByType<Model>() : nullptr;
}

// The first one that is running, or none.
template <typename Model>
Model *FindActiveEvent() {
    const Norvex::ServiceRef<Norvex::IEventModelManager> events;
    if (!events)
        return nullptr;
    for (Model *const model : events->GetEventsByType<Model>()) {
        if (model->IsActive())
            return model;
    }
    return nullptr;
}

}
