#pragma once

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Services.h"

// Finds live events by the interface that a caller needs. Finds nothing if the game has no manager for them.
namespace Tarrowby {

template <typename T>
std::vector<T *> FindEvents() {
    const auto *events = Norvex::Services::Container().ResolveOpt<Norvex::IEventModelManager>();
    return events ? events->GetEventsByType<T>() : std::vector<T *>();
}
template <typename T>
T *FindFirstEvent() {
    const std::vector<T *> events = FindEvents<T>();
    return events.empty() ? nullptr : events.front();
}
template <typename T>
T *FindFirstActiveEvent() {
    const std::vector<T *> events = FindEvents<T>();
    const auto active = std::ranges::find_if(events, [](const T *event) { return event->IsActive(); });
    return active == events.end() ? nullptr : *active;
}

// Returns the events of one family. Manager is the interface of that family's manager, such as IQuestModelManager.
template <typename T, std::derived_from<Norvex::IModelManager> Manager>
std::vector<T *> FindModels() {
    const auto *manager = Norvex::Services::Container().ResolveOpt<Manager>();
    return manager ? manager->template GetByType<T>() : std::vector<T *>();
}
template <typename T>
T *FindFirstActiveQuest() {
    const auto *quests = Norvex::Services::Container().ResolveOpt<Norvex::IQuestModelManager>();
    return quests ? quests->GetFirstActiveQuest<T>() : nullptr;
}

}
