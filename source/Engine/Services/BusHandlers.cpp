/*
 * Remembers bus connections with their event types, since removal needs both.
 */
#include "Engine/Services/BusHandlers.h"

namespace Norvex {

void BusHandlers::Keep(const Type &eventType, const Connection &added) {
    if (added)
        handlers.emplace_back(&eventType, added);
}

void BusHandlers::Remove() {
    // Emptied first, so a second call finds nothing to remove.
    const auto removed = std::exchange(handlers, {});
    if (const auto events = Services::Event())
        for (const auto &[type, handler] : removed)
            events->RemoveEventHandler(*type, handler);
}

}
