#pragma once

#include "Foundation/Signal.h"

#include <string>

namespace Tarrowby {

// Tells a screen that serves several live events which one it is shown for.
class IEventCanvasViewContext {
public:
    virtual ~IEventCanvasViewContext() = default;

    // Empty until an event is registered.
    virtual const std::string &CurrentEventId() const = 0;
    virtual void RegisterEvent(const std::string &eventId) = 0;
    Signal<IEventCanvasViewContext, const std::string &> OnEventActivated;

protected:
    void RaiseEventActivated(const std::string &eventId) { OnEventActivated.Raise(eventId); }
};

}
