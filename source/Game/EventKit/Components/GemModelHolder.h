#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

namespace Tarrowby {

// The base of components that belong to a user event and keep something in its state.
class GemModelHolder : public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override { return gemModel; }
    // Throws a CastError if the model isn't that of a user event.
    void SetEventModel(Norvex::IEventModel *model) override {
        gemModel = dynamic_cast<IGemModel *>(model);
        if (model && !gemModel)
            throw CastError("The component needs an event of the live-event servers");
        if (auto *holder = dynamic_cast<IHasStateData *>(model))
            stateDataHolder = holder;
    }

protected:
    IGemModel *gemModel = nullptr;
    // Null for an event that stores no values.
    IHasStateData *stateDataHolder = nullptr;
};

}
