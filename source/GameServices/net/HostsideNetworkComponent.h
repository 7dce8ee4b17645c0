#pragma once

#include "GameServices/net/NetworkResponse.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Web/WebRequest.h"

#include <list>

namespace gs::net {

class HostsideNetwork;

// Sends requests, and calls back when they end or time out. The callbacks come in the late update, so that a game timer
// of the same length ends before the time-out.
class HostsideNetworkComponent : public Component {
public:
    using ResultCallback = Delegate<void(NetworkResult result)>;

    // Sends the request. The time-out is in seconds of game time, and starts again whenever data moves.
    void WaitForRequest(std::shared_ptr<WebRequest> request, float timeout, ResultCallback callback,
                        uint32_t requestId = noRequestId);
    // Aborts the request without a callback. Unknown ids are ignored.
    void CancelRequest(uint32_t requestId);
    void CancelAll() { waits.clear(); }

    // The network that created this component, and destroys it in OnDispose.
    HostsideNetwork *Network = nullptr;

private:
    struct Waiting {
        std::shared_ptr<WebRequest> request;
        TimeSpan timeout;
        ResultCallback callback;
        uint32_t requestId;
        TimeSpan expiry;
        std::pair<float, int64_t> progress;

        // Returns whether the request is over or has timed out.
        bool Watch(TimeSpan now);
        NetworkResult Result() const;
    };

    void OnLateUpdate() override;

    std::list<Waiting> waits;
};

}
