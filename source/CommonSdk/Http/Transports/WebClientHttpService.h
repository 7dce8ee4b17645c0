#pragma once

#include "CommonSdk/Http/Transports/HttpTransport.h"

namespace Kelvane::CommonSdk {

// A transport that needs no frames: each request has a thread, on which its future completes. Only responses with a
// status of 200 to 299 keep their body. A missing response counts as a time-out, whatever the reason.
class WebClientHttpService : public HttpTransport {
public:
    using HttpTransport::HttpTransport;

    // Never throws. All errors are reported through the future, even those before the request is sent.
    HttpFuture<> Request(const HttpRequestPtr<> &request) override;

private:
    HttpFuture<> Send(const HttpRequestPtr<> &request) const;
};

}
