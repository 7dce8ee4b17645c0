#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

namespace Tarrowby {

// What components share that belong to an event of the live-event servers, and keep something in its state.
class GemModelHolder : public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override { return gemModel; }
    // Any other kind of event throws a CastError.
    void SetEventModel(Norvex::IEventModel *model) override {
        gemModel = dynamic_cast<IGemModel *>(model);
        if (model && !gemModel)
            throw CastError("The component needs an event of the live-event servers");
        if (auto *holder = dynamic_cast<IHasStateData *>(model))
            stateDataHolder = holder;
    }

protected:
    IGemModel *gemModel = nullptr;
    // None for an event that keeps nothing.
    IHasStateData *stateDataHolder = nullptr;
};

}
