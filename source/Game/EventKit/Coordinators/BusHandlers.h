/*
 * Keeps registrations for different event types in one list, pairing each connection with the type
 * that RemoveEventHandler needs to find it.
 */
#pragma once

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

#include <vector>

namespace Tarrowby {

// Methods on the event bus that are added one by one and removed together.
class BusHandlers {
public:
    template <typename Event, typename T, typename Method>
    void Add(T *object, Method method) {
        const Connection added = Norvex::Services::Event()->AddEventHandler<Event>(object, method);
        handlers.emplace_back(&Type::Of<Event>(), added);
    }
    void Remove() {
        // The list is emptied before the removals, so a second Remove finds nothing to do.
        const auto removed = std::exchange(handlers, {});
        if (const auto events = Norvex::Services::Event())
            for (const auto &[type, handler] : removed)
                events->RemoveEventHandler(*type, handler);
    }

private:
    std::vector<std::pair<const Type *, Connection>> handlers;
};

}
