#pragma once

#include "Foundation/Signal.h"

namespace gs::net {
class Network;
}

namespace gs::connection::checker {

struct ConnectionStatusEventArgs {
    bool ConnectionAvailable;
};

// Knows whether the network can be reached.
class ConnectionChecker {
public:
    // May be null.
    using PingCallback = Delegate<void(bool reachable)>;

    virtual ~ConnectionChecker() = default;

    // False until a probe has succeeded.
    virtual bool HasConnectivity() const = 0;
    // Raised when the connectivity changes, and after every probe.
    Signal<ConnectionChecker, const ConnectionStatusEventArgs &> OnConnectionStatusChange;

    virtual void Ping(net::Network &network, PingCallback callback) = 0;
    // If called too often in a short time, the callback gets false at once.
    virtual void PingWithFilter(net::Network &network, PingCallback callback) = 0;
    virtual void NotifyStatusChange(bool connectionAvailable, bool forceNotification) = 0;

protected:
    void RaiseStatusChange(bool connectionAvailable) { OnConnectionStatusChange.Raise({connectionAvailable}); }
};

}
