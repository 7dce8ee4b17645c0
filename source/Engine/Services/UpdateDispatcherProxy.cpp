/*
 * Turns receivers into Actions and keeps them in one signal for updates and one for late updates.
 * Has and Remove get a newly built Action each time, so they depend on two Actions for the same
 * receiver being equal.
 */
#include "Engine/Services/UpdateDispatcherProxy.h"

namespace Norvex {

namespace {

Action CallTo(IUpdateReceiver &receiver) {
    // The cast throws std::bad_cast if the receiver is no Target. The captured pointer doesn't
    // keep the receiver alive.
    return {&dynamic_cast<Target &>(receiver), [called = &receiver] { called->OnUpdate(); }};
}

Action CallTo(ILateUpdateReceiver &receiver) {
    return {&dynamic_cast<Target &>(receiver), [called = &receiver] { called->OnLateUpdate(); }};
}

template <typename List>
void AddIfMissing(List &list, const Action &call) {
    if (!list.Has(call))
        list.Add(call);
}

}

void UpdateDispatcherProxy::Add(IUpdateReceiver &receiver) { AddIfMissing(updates, CallTo(receiver)); }
void UpdateDispatcherProxy::Remove(IUpdateReceiver &receiver) { updates.Remove(CallTo(receiver)); }
void UpdateDispatcherProxy::Add(ILateUpdateReceiver &receiver) { AddIfMissing(lateUpdates, CallTo(receiver)); }
void UpdateDispatcherProxy::Remove(ILateUpdateReceiver &receiver) { lateUpdates.Remove(CallTo(receiver)); }

}
