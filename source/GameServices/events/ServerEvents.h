#pragma once

#include "Foundation/Signal.h"
#include "GameServices/GSEvent.h"

namespace gs::events {

// Tells the game what has happened to the player on the backend: each event once, and in their order.
class ServerEvents {
public:
    virtual ~ServerEvents() = default;

    Signal<ServerEvents, const GSServerEvent &> OnEvent;

protected:
    void RaiseEvent(const GSServerEvent &event) { OnEvent.Raise(event); }
};

}
