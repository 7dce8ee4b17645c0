#include "Engine/Utilities/Observable.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

#include <algorithm>

namespace Norvex {

Connection Observable::AddListener(Listener listener) {
    listeners.push_back({++lastNumber, std::move(listener)});
    return {lastNumber};
}

void Observable::RemoveListener(const Listener &listener) {
    const auto found = std::ranges::find(listeners, listener, &Entry::listener);
    if (found != listeners.end())
        listeners.erase(found);
}

void Observable::RemoveListener(Connection connection) {
    std::erase_if(listeners, [&](const Entry &entry) { return entry.number == connection.number; });
}

void Observable::NotifyListeners() {
    std::erase_if(listeners, [](const Entry &entry) { return !entry.listener.IsLive(); });
    const LifeMark self(*this);
    // By number, since the list may change and this may even end on the way.
    for (uint32_t next = lastNumber + 1; self.IsAlive();) {
        const auto end = std::ranges::lower_bound(listeners, next, {}, &Entry::number);
        if (end == listeners.begin())
            return;
        const Entry entry = *std::prev(end);
        next = entry.number;
        try {
            entry.listener(*this);
        } catch (...) {
            if (ILogProvider *log = Services::GetLogger<Observable>().Error())
                log->LogException("Exception notifying listener.", std::current_exception());
        }
    }
}

}
