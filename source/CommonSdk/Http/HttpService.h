#pragma once

#include "CommonSdk/Executor/Future.h"
#include "CommonSdk/Http/HttpResponse.h"
#include "CommonSdk/Http/HttpServiceException.h"

namespace Kelvane::CommonSdk {

template <typename T = void>
using HttpFuture = FuturePtr<HttpResponsePtr<T>>;

// Requests in one call, for older callers. The time-out is in milliseconds; the data may be none.
class IHttpServiceObsolete {
public:
    using Timeout = std::optional<int32_t>;

    virtual ~IHttpServiceObsolete() = default;

    virtual HttpFuture<> Get(const Uri &endpoint, const HttpHeaders &headers, Timeout timeout) = 0;
    virtual HttpFuture<> Delete(const Uri &endpoint, const HttpHeaders &headers, Timeout timeout) = 0;
    virtual HttpFuture<> Post(const Uri &endpoint, const HttpHeaders &headers, HttpBodyPtr<> data, Timeout timeout) = 0;
    virtual HttpFuture<> Put(const Uri &endpoint, const HttpHeaders &headers, HttpBodyPtr<> data, Timeout timeout) = 0;
    virtual HttpFuture<> Patch(const Uri &endpoint, const HttpHeaders &headers, HttpBodyPtr<> data,
                               Timeout timeout) = 0;
};

// How the client libraries speak HTTP, from the main thread. A transport sends; the other services wrap one and add a
// cache, retries or a queue. The future has the response, whatever its status, or fails with an HttpServiceException.
class IHttpService : public IHttpServiceObsolete {
public:
    virtual HttpFuture<> Request(const HttpRequestPtr<> &request) = 0;
};

// The base of every service: it leaves only Request to be written.
class ObsoleteHttpService : public IHttpService {
public:
    HttpFuture<> Get(const Uri &endpoint, const HttpHeaders &headers, Timeout timeout) override;
    HttpFuture<> Delete(const Uri &endpoint, const HttpHeaders &headers, Timeout timeout) override;
    HttpFuture<> Post(const Uri &endpoint, const HttpHeaders &headers, HttpBodyPtr<> data, Timeout timeout) override;
    HttpFuture<> Put(const Uri &endpoint, const HttpHeaders &headers, HttpBodyPtr<> data, Timeout timeout) override;
    HttpFuture<> Patch(const Uri &endpoint, const HttpHeaders &headers, HttpBodyPtr<> data, Timeout timeout) override;
};

// What the transports give every request that does not say otherwise.
class IHttpGlobals {
public:
    virtual ~IHttpGlobals() = default;

    // Whoever holds the globals may add to them.
    virtual HttpHeaders &Headers() = 0;
    // In milliseconds.
    virtual int32_t Timeout() const = 0;
};

class HttpGlobals : public IHttpGlobals {
public:
    HttpHeaders &Headers() override { return headers; }
    int32_t Timeout() const override { return timeout; }
    void SetTimeout(int32_t milliseconds) { timeout = milliseconds; }

private:
    HttpHeaders headers;
    int32_t timeout = 0;
};

// The request with a time-out and the global headers before its own; the same object where that changes nothing.
HttpRequestPtr<> WithGlobals(const HttpRequestPtr<> &request, IHttpGlobals &globals);

}
