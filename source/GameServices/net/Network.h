#pragma once

#include "GameServices/connection/checker/ConnectionChecker.h"
#include "GameServices/net/NetworkRequest.h"

namespace gs::net {

enum class NetworkCallbackStatus { Success, Error, BadRequest };

// The data holds the caller's "id", the body as "result" where an answer came, and an "error" text where none did. It
// may be none.
using NetworkCallback = Delegate<void(NetworkCallbackStatus status, const Dictionary &data)>;

// Sends the client's HTTP requests, each once, when the network can be reached. A request that cannot leave may be
// answered within the call.
class Network {
public:
    using ConnectionStatusEventArgs = connection::checker::ConnectionStatusEventArgs;

    virtual ~Network() = default;

    // Its callback is called once, unless it is cancelled.
    virtual void Load(NetworkRequest request) = 0;
    // An id that is not under way is ignored.
    virtual void Cancel(uint32_t requestId) = 0;

    // For short texts. The query may be none; the time-outs are in seconds.
    virtual void Get(std::string_view id, std::string_view url, const Dictionary &query, float timeout,
                     NetworkCallback callback, bool ignoreConnectivity = false) = 0;
    // As a form.
    virtual void Post(std::string_view id, std::string_view url, const Dictionary &query, const Dictionary &postData,
                      float timeout, NetworkCallback callback) = 0;
    virtual void Post(std::string_view id, std::string_view url, const Dictionary &query, const Bytes &postData,
                      float timeout, NetworkCallback callback, const Dictionary &headers = nullptr) = 0;

    Signal<Network, const ConnectionStatusEventArgs &> OnConnectionStatusChange;

protected:
    void RaiseStatusChange(const ConnectionStatusEventArgs &args) { OnConnectionStatusChange.Raise(args); }
};

}
