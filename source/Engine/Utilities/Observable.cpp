/*
 * Keeps listeners in one vector sorted by number and calls them in two passes, first those without
 * a context and then those with one, each from the highest number down. A listener may change the
 * vector or destroy the object, so no iterator is used across a call: the next entry is searched
 * for by number again.
 */
#include "Engine/Utilities/Observable.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

#include <algorithm>

namespace Norvex {

Observable::~Observable() = default;

Connection Observable::AddListener(Listener listener) {
    listeners.push_back({++lastNumber, std::move(listener)});
    return {lastNumber};
}

Connection Observable::AddListener(Value context, ContextListener listener) {
    listeners.push_back({++lastNumber, {}, std::move(listener), std::move(context)});
    return {lastNumber};
}

void Observable::RemoveListener(const Listener &listener) {
    // Entries with a context leave this field empty, so a search for an empty listener would
    // remove one of them.
    if (listener)
        Remove(std::ranges::find(listeners, listener, &Entry::listener));
}

void Observable::RemoveListener(const ContextListener &listener) {
    if (listener)
        Remove(std::ranges::find(listeners, listener, &Entry::contextListener));
}

void Observable::RemoveListener(Connection connection) {
    // Removing an entry doesn't renumber the others, so a connection whose entry is already gone
    // finds nothing.
    Remove(std::ranges::find(listeners, connection.number, &Entry::number));
}

// Removes the listener from the list before freeing it, since destructors of captured objects may use the list.
void Observable::Remove(std::vector<Entry>::iterator place) {
    if (place == listeners.end())
        return;
    const Entry removed = *place;
    listeners.erase(place);
}

// The list is already empty when the old entries are freed, so destructors that use this object
// don't meet a half-cleared vector.
void Observable::ClearListeners() { const auto removed = std::exchange(listeners, {}); }

void Observable::NotifyListeners() {
    // Read once for both passes, so that a listener with a context that is added during the first
    // pass waits for the next notification.
    const uint32_t newest = lastNumber;
    if (Notify(newest, false))
        Notify(newest, true);
}

bool Observable::Notify(uint32_t newest, bool withContexts) {
    const LifeMark self(*this);
    // Finds the next listener by number, since listeners may change the list or destroy this object.
    for (uint32_t next = newest + 1; self.IsAlive();) {
        // With numbers 1, 2 and 4, the search starts below 5 and visits 4, 2 and 1. If the
        // listener of 4 removes 2, the search below 4 finds 1.
        const auto end = std::ranges::lower_bound(listeners, next, {}, &Entry::number);
        if (end == listeners.begin())
            return true;
        next = std::prev(end)->number;
        if (bool(std::prev(end)->contextListener) != withContexts)
            continue;
        // A copy, because the listener may remove its own entry or make the vector reallocate
        // while it runs.
        const Entry entry = *std::prev(end);
        try {
            // An entry of which neither delegate could be called is dropped, by number, since its
            // position may have changed.
            if (!entry.listener.TryCall(*this) && !entry.contextListener.TryCall(*this, entry.context))
                RemoveListener(Connection{entry.number});
        } catch (...) {
            Services::GetLogger<Observable>().Error(std::current_exception(), "Exception notifying listener.");
        }
    }
    return false;
}

}
