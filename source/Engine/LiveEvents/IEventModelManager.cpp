/*
 * Builds the lookups by id, class and class name on AllEvents alone, so an implementation need
 * only supply that list. Each call fetches a new list and filters it, keeping its order.
 */
#include "Engine/LiveEvents/IEventModelManager.h"

namespace Norvex {

// A linear search, which a manager with a faster way to find an id can override.
IEventModel *IEventModelManager::GetEventById(std::string_view id) const {
    const Events events = AllEvents();
    const auto found = std::ranges::find(events, id, &IEventModel::Id);
    return found == events.end() ? nullptr : *found;
}

static IEventModel *First(const IEventModelManager::Events &events) {
    return events.empty() ? nullptr : events.front();
}

IEventModel *IEventModelManager::GetFirstEventByType(const Type &type) const { return First(GetEventsByType(type)); }
IEventModel *IEventModelManager::GetFirstEventByTypeName(std::string_view typeName) const {
    return First(GetEventsByTypeName(typeName));
}

IEventModelManager::Events IEventModelManager::GetEventsByType(const Type &type) const {
    Events events = AllEvents();
    // Comparing the addresses of the types excludes subclasses, unlike the template of the same
    // name, which casts.
    std::erase_if(events, [&](const IEventModel *model) { return &Type::OfObject(*model) != &type; });
    return events;
}

IEventModelManager::Events IEventModelManager::GetEventsByTypeName(std::string_view typeName) const {
    Events events = AllEvents();
    std::erase_if(events, [&](const IEventModel *model) { return Type::OfObject(*model).Name() != typeName; });
    return events;
}

}
