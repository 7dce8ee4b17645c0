#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Signal.h"

namespace Norvex {

// After every probe and every notice of the client, also where nothing has changed.
struct ConnectionChanged : GameEvent<ConnectionChanged> {
    bool connected = false;
};

// Whether the device is online.
class IConnectionService {
public:
    using StatusCallback = Delegate<void(bool connected)>;

    virtual ~IConnectionService() = default;

    // As last known; true until something says otherwise.
    virtual bool Connected() const = 0;
    // Looks again. Who asks while that is under way gets the same answer.
    virtual void Ping(StatusCallback statusCallback = {}) = 0;
};

}
