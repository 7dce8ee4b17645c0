/*
 * Presents the models of several managers as one collection of events. The constructor fetches the
 * managers from the service container, and both lookups then walk them in that order. The managers
 * are borrowed as plain pointers, while the models stay with them.
 */
#include "Engine/LiveEvents/EventModelManager.h"

#include "Engine/LiveEvents/IPVPModelManager.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/LiveEvents/TimeboxModelManager.h"
#include "Engine/Services/Launch/ChosenServiceInstaller.h"
#include "Foundation/Describe.h"

namespace Norvex {

EventModelManager::EventModelManager() {
    Services &services = Services::Container();
    // This order sets the order of AllEvents, and which manager wins when two have the same id.
    Append(services.ResolveOpt<IQuestModelManager>());
    Append(services.ResolveOpt<IPVPModelManager>());
    Append(services.ResolveOpt<ITimeboxModelManager>());
}

void EventModelManager::Append(const IModelManager *manager) {
    if (manager)
        modelManagers.push_back(manager);
}

IEventModelManager::Events EventModelManager::AllEvents() const {
    Events events;
    // Models that aren't an IEventModel are left out, so the list never holds null.
    for (const IModelManager *manager : modelManagers)
        for (const auto &[key, model] : manager->Models())
            if (auto *event = dynamic_cast<IEventModel *>(model.get()))
                events.push_back(event);
    return events;
}

IEventModel *EventModelManager::GetEventById(std::string_view id) const {
    // The first manager that has the id ends the search, even if its model isn't an IEventModel;
    // the result is then null.
    for (const IModelManager *manager : modelManagers)
        if (IComponentHolder *model = manager->GetById(id))
            return dynamic_cast<IEventModel *>(model);
    return nullptr;
}

void EventModelManager::Describe(TypeDescription<EventModelManager> type) {
    type.Interface<IEventModelManager>().Constructor<>();
}
DESCRIBED_TYPE(EventModelManager, "Norvex.EventModelManager")

class EventModelManagerInstaller final : public ChosenServiceInstaller<IEventModelManager> {
public:
    static void Describe(TypeDescription<EventModelManagerInstaller> type) {
        type.Base<ChosenServiceInstaller<IEventModelManager>>();
    }
};
DESCRIBED_TYPE(EventModelManagerInstaller, "Norvex.EventModelManagerInstaller")

}
