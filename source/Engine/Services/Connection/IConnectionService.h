#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Signal.h"

namespace Norvex {

// Sent after every test of the connection and every report of the game-services client, also if nothing has changed.
struct ConnectionChanged : GameEvent<ConnectionChanged> {
    bool connected = false;
};

// Knows whether the device is online.
class IConnectionService {
public:
    using StatusCallback = Delegate<void(bool connected)>;

    virtual ~IConnectionService() = default;

    // The last known state; true until something says otherwise.
    virtual bool Connected() const = 0;
    // Tests the connection again. Calls during a test share its result.
    virtual void Ping(StatusCallback statusCallback = {}) = 0;
};

}
