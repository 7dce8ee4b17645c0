#pragma once

#include "CommonSdk/Http/Transports/HttpTransport.h"

namespace Kelvane::CommonSdk {

// The usual transport: requests make progress between the frames, and their futures complete on the main thread. During
// a request, its future's data is a std::weak_ptr of the WebRequest.
class HostsideWebRequestHttpService : public HttpTransport {
public:
    using HttpTransport::HttpTransport;

    // Sends the request. An exception from making its body is thrown here, and not passed to the future.
    HttpFuture<> Request(const HttpRequestPtr<> &request) override;

private:
    class Flight;
};

}
