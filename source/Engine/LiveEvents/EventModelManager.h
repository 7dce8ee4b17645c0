#pragma once

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Utilities/ModelManager.h"

namespace Norvex {

// Puts the model managers behind one face: those of the quests, the competitions and the timeboxes, in this order. A
// family whose manager isn't bound has no models.
class EventModelManager : public IEventModelManager {
public:
    EventModelManager();

    Events AllEvents() const override;
    // The first manager that has a model with this id decides.
    IEventModel *GetEventById(std::string_view id) const override;
    using IEventModelManager::GetEventById;

    static void Describe(TypeDescription<EventModelManager> type);

protected:
    // Behind the others. None is left out.
    void Append(const IModelManager *manager);

private:
    std::vector<const IModelManager *> modelManagers;
};

}
