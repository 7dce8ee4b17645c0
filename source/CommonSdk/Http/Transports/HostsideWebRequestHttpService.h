#pragma once

#include "CommonSdk/Http/Transports/HttpTransport.h"

namespace Kelvane::CommonSdk {

// The usual transport: requests make progress between the frames, and their futures complete on the main thread. While
// one is in flight, its future's data is a std::weak_ptr of the WebRequest.
class HostsideWebRequestHttpService : public HttpTransport {
public:
    using HttpTransport::HttpTransport;

    // What the body's function throws reaches the caller.
    HttpFuture<> Request(const HttpRequestPtr<> &request) override;

private:
    class Flight;
};

}
