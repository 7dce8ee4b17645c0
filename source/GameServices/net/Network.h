#pragma once

#include "GameServices/connection/checker/ConnectionChecker.h"
#include "GameServices/net/NetworkRequest.h"

namespace gs::net {

enum class NetworkCallbackStatus { Success, Error, BadRequest };

// The data has the caller's "id", and the body as "result" if an answer came, otherwise an "error" text. The callback
// may be null.
using NetworkCallback = Delegate<void(NetworkCallbackStatus status, const Dictionary &data)>;

// Sends the client's HTTP requests, each once, when the network can be reached. A request that cannot be sent may get
// its failure before the call returns.
class Network {
public:
    using ConnectionStatusEventArgs = connection::checker::ConnectionStatusEventArgs;

    virtual ~Network() = default;

    // The request's callback is called once, unless the request is cancelled.
    virtual void Load(NetworkRequest request) = 0;
    // Ignores the id if no such request is in progress.
    virtual void Cancel(uint32_t requestId) = 0;

    // For short answers, which the callback gets as a text. The query may be null; the time-outs are in seconds.
    virtual void Get(std::string_view id, std::string_view url, const Dictionary &query, float timeout,
                     NetworkCallback callback, bool ignoreConnectivity = false) = 0;
    // Sends the data as a form.
    virtual void Post(std::string_view id, std::string_view url, const Dictionary &query, const Dictionary &postData,
                      float timeout, NetworkCallback callback) = 0;
    virtual void Post(std::string_view id, std::string_view url, const Dictionary &query, const Bytes &postData,
                      float timeout, NetworkCallback callback, const Dictionary &headers = nullptr) = 0;

    Signal<Network, const ConnectionStatusEventArgs &> OnConnectionStatusChange;

protected:
    void RaiseStatusChange(const ConnectionStatusEventArgs &args) { OnConnectionStatusChange.Raise(args); }
};

}
