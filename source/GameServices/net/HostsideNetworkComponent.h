#pragma once

#include "GameServices/net/NetworkResponse.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Web/WebRequest.h"

#include <list>

namespace gs::net {

class HostsideNetwork;

// Watches requests frame by frame. It looks after the updates, so that a timer of the same length has run before one
// times out here.
class HostsideNetworkComponent : public Component {
public:
    using ResultCallback = Delegate<void(NetworkResult result)>;

    // Sends it. The time-out is in seconds of game time, and counts only while nothing moves.
    void WaitForRequest(std::shared_ptr<WebRequest> request, float timeout, ResultCallback callback,
                        uint32_t requestId = noRequestId);
    // It is aborted without a callback. An id that is not waited for is ignored.
    void CancelRequest(uint32_t requestId);
    void CancelAll() { waits.clear(); }

    // Whose requests these are. It takes the component with it when it ends.
    HostsideNetwork *Network = nullptr;

private:
    struct Waiting {
        std::shared_ptr<WebRequest> request;
        TimeSpan timeout;
        ResultCallback callback;
        uint32_t requestId;
        TimeSpan expiry;
        std::pair<float, int64_t> progress;

        // Whether it is over or has been silent for too long.
        bool Watch(TimeSpan now);
        NetworkResult Result() const;
    };

    void OnLateUpdate() override;

    std::list<Waiting> waits;
};

}
