#pragma once

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

#include <vector>

namespace Norvex {

// Collects handlers on the event bus, to remove them all at once.
class BusHandlers {
public:
    BusHandlers() = default;
    // The handlers belong to one object, so a copy starts without any.
    BusHandlers(const BusHandlers &) {}
    BusHandlers &operator=(const BusHandlers &) { return *this; }

    // A method that is registered already is not added again.
    template <typename Event, typename T, typename Method>
    void Add(T *object, Method method) {
        Keep(Type::Of<Event>(), Services::Event()->AddEventHandler<Event>(object, method));
    }
    // Takes the event's class as a Type, if it is known only by name.
    template <typename T, typename Method>
    void Add(const Type &eventType, T *object, Method method) {
        Keep(eventType, Services::Event()->AddEventHandler(eventType, object, method));
    }
    void Remove();

private:
    void Keep(const Type &eventType, const Connection &added);

    std::vector<std::pair<const Type *, Connection>> handlers;
};

}
