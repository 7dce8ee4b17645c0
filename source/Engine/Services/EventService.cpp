/*
 * Keeps one signal per event class, keyed by the address of its Type. Both forms of Dispatch end
 * in Send, which logs a handler's exception instead of passing it on to the sender.
 */
#include "Engine/Services/EventService.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

namespace Norvex {

Connection EventService::Add(const Type &eventType, const Registration &registration) {
    auto &registered = handlers[&eventType];
    return registered.Has(registration.callback) ? Connection() : registered.Add(registration.callback);
}

Connection EventService::AddOneShot(const Type &eventType, const Registration &registration) {
    const auto self = std::make_shared<Connection>();
    *self = handlers[&eventType].Add([this, &eventType, registration, self](const Sent &sent) {
        // An event that this handler can't take leaves the registration in place for a later,
        // exact one.
        if (registration.needsClass && !sent.isExact)
            return;
        // Removed before the call, so that the callback isn't called again if it dispatches the
        // same event class itself.
        handlers[&eventType].Remove(*self);
        registration.callback(sent);
    });
    return *self;
}

void EventService::Dispatch(const Type &gameEventType) {
    const std::shared_ptr<IGameEvent> event = gameEventType.Create<IGameEvent>();
    event->Reset();
    Send({*event, false}, gameEventType);
}

void EventService::Send(const Sent &sent, const Type &eventType) {
    const auto found = handlers.find(&eventType);
    if (found == handlers.end())
        return;
    try {
        found->second.RaisePresent(sent);
    } catch (...) {
        Services::GetLogger<EventService>().Error(std::current_exception(),
                                                  "possible out of range exception or event listener threw");
    }
}

}
