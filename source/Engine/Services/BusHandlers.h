#pragma once

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

#include <vector>

namespace Norvex {

// Handlers on the event bus that are added one by one and removed together, so that they are listed only once:
//
//     void Panel::Bind() { handlers.Add<CoinBalanceChanged>(this, &Panel::Refresh); }
//     void Panel::Unbind() { handlers.Remove(); }
//
// Handlers that are never removed early are added to Services::Event() instead: those of a Target end with it.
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
