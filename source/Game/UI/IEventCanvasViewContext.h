#pragma once

#include "Foundation/Signal.h"

#include <string>

namespace Tarrowby {

// Tells a screen that serves several live events which one it is shown for.
class IEventCanvasViewContext {
public:
    virtual ~IEventCanvasViewContext() = default;

    // Empty until one is registered.
    const std::string &CurrentEventId() const { return currentEventId; }
    void RegisterEvent(const std::string &eventId) {
        currentEventId = eventId;
        OnEventActivated.Raise(eventId);
    }
    Signal<IEventCanvasViewContext, const std::string &> OnEventActivated;

private:
    std::string currentEventId;
};

}
