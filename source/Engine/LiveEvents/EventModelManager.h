#pragma once

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Utilities/ModelManager.h"

namespace Norvex {

// Combines the model managers of the quests, the competitions and the timeboxes, in this order. A manager that isn't
// bound is skipped.
class EventModelManager : public IEventModelManager {
public:
    EventModelManager();

    Events AllEvents() const override;
    // Returns the model from the first manager that has one with this id.
    IEventModel *GetEventById(std::string_view id) const override;
    using IEventModelManager::GetEventById;

    static void Describe(TypeDescription<EventModelManager> type);

protected:
    // Adds a manager after the others. Ignores null.
    void Append(const IModelManager *manager);

private:
    std::vector<const IModelManager *> modelManagers;
};

}
