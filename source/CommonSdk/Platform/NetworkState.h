#pragma once

#include "CommonSdk/Utils/SharedSignal.h"
#include "CommonSdk/Utils/TimeFunctions.h"

#include <deque>

namespace Kelvane::CommonSdk {

// Whether the network is worth trying. Code that makes requests reports their failures here.
class INetworkState {
public:
    virtual ~INetworkState() = default;
    virtual bool Online() = 0;
    virtual void NetworkFailed() = 0;

    // True if the network is online again, false if it has gone offline.
    SharedSignal<INetworkState, bool> OnNetworkStateChange;

protected:
    void RaiseChange(bool isOnline) { OnNetworkStateChange.Raise(isOnline); }
};

// Goes offline after a number of failures within a window of time. It goes online again at the first query after the
// recheck delay, if the machine has a network by then. The initial state is offline, so the first query raises the
// event.
class NetworkState : public INetworkState {
public:
    NetworkState(int32_t maxFailures, TimeSpan failureWindow, TimeSpan recheckDelay,
                 std::shared_ptr<const ITimeFunctions> timeFunctions, bool (*isReachable)() = &IsReachable);

    bool Online() override;
    void NetworkFailed() override;

    // Whether this machine is connected to any network other than itself.
    static bool IsReachable();

private:
    // Removes failures that are too old to count, and returns the current time.
    int64_t Prune();

    const int32_t maxFailures;
    const int64_t backoff;
    const std::shared_ptr<const ITimeFunctions> timeFunctions;
    const int64_t failureWindow;
    bool (*const isReachable)();

    std::mutex mutex;
    std::deque<int64_t> failures;
    int64_t offlineAt = 0;
    bool online = false;
};

class NullNetworkState : public INetworkState {
public:
    bool Online() override { return true; }
    void NetworkFailed() override {}
};

}
