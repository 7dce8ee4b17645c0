#pragma once

#include "GameServices/net/AbstractNetwork.h"

#include <list>
#include <mutex>
#include <thread>

namespace gs::net {

// The transport for programs without frames. Load blocks until its answer, and treats an error status as a failed
// connection. Get and Post each run on a thread of their own, ignore their time-out, and call back on the thread of the
// SystemServices' timers.
class DefaultNetwork : public AbstractNetwork {
public:
    DefaultNetwork(system::SystemServices &system, connection::checker::ConnectionChecker &connectionChecker,
                   const environment::Environment &env);
    static void Describe(TypeDescription<DefaultNetwork> type);

    // Cancels only a request that hasn't been sent yet.
    void Cancel(uint32_t requestId) override;

private:
    struct DefaultNetworkRequest {
        SimpleCall call;
        std::jthread thread;
    };
    using Running = std::list<DefaultNetworkRequest>;

    void OnDispose() override;
    void Send(const NetworkRequest &request) override;
    void Send(const SimpleCall &call) override;
    NetworkResponse ResponseOf(const Hostside::WebRequest &request) const;
    void Complete(Running::iterator ended);

    std::mutex mutex;
    Running running;
};

}
