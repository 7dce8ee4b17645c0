/*
 * Turns each obsolete call into a built request and passes it to the virtual Request, so that
 * subclasses have one path to implement. WithGlobals is a separate step, by which a transport
 * fills in what the request leaves open.
 */
#include "CommonSdk/Http/HttpService.h"

namespace Kelvane::CommonSdk {

HttpFuture<> ObsoleteHttpService::Get(const Uri &endpoint, const HttpHeaders &headers, Timeout timeout) {
    return Request(HttpRequestBuilder<>::Get(endpoint).Headers(headers).Timeout(timeout).Build());
}

HttpFuture<> ObsoleteHttpService::Delete(const Uri &endpoint, const HttpHeaders &headers, Timeout timeout) {
    return Request(HttpRequestBuilder<>::Delete(endpoint).Headers(headers).Timeout(timeout).Build());
}

HttpFuture<> ObsoleteHttpService::Post(const Uri &endpoint, const HttpHeaders &headers, HttpBodyPtr<> data,
                                       Timeout timeout) {
    return Request(HttpRequestBuilder<>::Post(endpoint).Headers(headers).Body(data).Timeout(timeout).Build());
}

HttpFuture<> ObsoleteHttpService::Put(const Uri &endpoint, const HttpHeaders &headers, HttpBodyPtr<> data,
                                      Timeout timeout) {
    return Request(HttpRequestBuilder<>::Put(endpoint).Headers(headers).Body(data).Timeout(timeout).Build());
}

HttpFuture<> ObsoleteHttpService::Patch(const Uri &endpoint, const HttpHeaders &headers, HttpBodyPtr<> data,
                                        Timeout timeout) {
    return Request(HttpRequestBuilder<>::Patch(endpoint).Headers(headers).Body(data).Timeout(timeout).Build());
}

HttpRequestPtr<> WithGlobals(const HttpRequestPtr<> &request, IHttpGlobals &globals) {
    // The test is whether a time-out is set, not how long it is: a request with 0 keeps 0, and one
    // without gets the global value.
    if (globals.Headers().Count() == 0 && request->Timeout())
        return request;
    // The headers are cleared and added again because the global ones must come before the
    // request's own.
    return HttpRequestBuilder<>::From(*request)
        .Timeout(request->Timeout().value_or(globals.Timeout()))
        .ClearHeaders()
        .Headers(globals.Headers())
        .Headers(request->Headers())
        .Build();
}

}
