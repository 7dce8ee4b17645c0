#pragma once

#include "CommonSdk/Executor/Future.h"
#include "CommonSdk/Http/HttpResponse.h"
#include "CommonSdk/Http/HttpServiceException.h"

namespace Kelvane::CommonSdk {

template <typename T = void>
using HttpFuture = FuturePtr<HttpResponsePtr<T>>;

// The older way to send a request; IHttpService::Request replaces it. The time-out is in milliseconds; the data may be
// null.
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

// Sends the HTTP requests of the client libraries, from the main thread. A transport does the sending; services wrapped
// around it add a cache, retries or a queue. The future has the response, whatever its status, or fails with an
// HttpServiceException.
class IHttpService : public IHttpServiceObsolete {
public:
    virtual HttpFuture<> Request(const HttpRequestPtr<> &request) = 0;
};

// The base of every service. It implements the obsolete functions, such as Get, by calling Request, which subclasses
// implement.
class ObsoleteHttpService : public IHttpService {
public:
    HttpFuture<> Get(const Uri &endpoint, const HttpHeaders &headers, Timeout timeout) override;
    HttpFuture<> Delete(const Uri &endpoint, const HttpHeaders &headers, Timeout timeout) override;
    HttpFuture<> Post(const Uri &endpoint, const HttpHeaders &headers, HttpBodyPtr<> data, Timeout timeout) override;
    HttpFuture<> Put(const Uri &endpoint, const HttpHeaders &headers, HttpBodyPtr<> data, Timeout timeout) override;
    HttpFuture<> Patch(const Uri &endpoint, const HttpHeaders &headers, HttpBodyPtr<> data, Timeout timeout) override;
};

// Settings that the transports use for requests without settings of their own.
class IHttpGlobals {
public:
    virtual ~IHttpGlobals() = default;

    // These headers are added to every request. Callers may change them.
    virtual HttpHeaders &Headers() = 0;
    // The time-out in milliseconds.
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

// Returns the request with a time-out and with the global headers before its own. Returns the same object if that
// changes nothing.
HttpRequestPtr<> WithGlobals(const HttpRequestPtr<> &request, IHttpGlobals &globals);

}
