/*
 * Each function sends its request through the obsolete function of the same name on the given
 * service, then passes the future to Deserialize, which reads the body once the response is there.
 * A status outside 200 to 299 is not read as JSON: the result then has no body, but keeps the
 * bytes as its RawBody.
 */
#pragma once

#include "CommonSdk/Http/JsonHttpService.h"

// Functions that send a request with a ready body through any service, and read its response as JSON. If reading fails,
// the error is the reader's own, not an HttpServiceException as from JsonHttpService.
namespace Kelvane::CommonSdk::JsonHttpServiceExtensions {

using Timeout = IHttpService::Timeout;

// Works on its own copy, so the caller's headers stay as they were. Accept is set without a look
// at what the caller chose, whereas ITypedHttpService::Request keeps an Accept that is already
// there.
inline HttpHeaders SetHeaders(HttpHeaders headers) {
    headers.Set("Accept", "application/json");
    return headers;
}

template <typename Res>
auto Deserialize(const HttpFuture<> &future, const JsonSettings &settings) {
    // The settings are copied into the continuation, so a temporary, such as the default argument
    // of the functions below, may be gone before the response arrives.
    return Detail::Deserialize<Res>(future, settings, Detail::JsonReading::Extension);
}

template <typename Res>
auto Get(IHttpService &service, const Uri &endpoint, const HttpHeaders &headers = {}, Timeout timeout = {},
         const JsonSettings &settings = {}) {
    return Deserialize<Res>(service.Get(endpoint, SetHeaders(headers), timeout), settings);
}

template <typename Res>
auto Delete(IHttpService &service, const Uri &endpoint, const HttpHeaders &headers = {}, Timeout timeout = {},
            const JsonSettings &settings = {}) {
    return Deserialize<Res>(service.Delete(endpoint, SetHeaders(headers), timeout), settings);
}

// The body goes out as it is, and no Content-Type is added here, so the caller names it in the
// headers. The same holds for Put and Patch.
template <typename Res>
auto Post(IHttpService &service, const Uri &endpoint, const HttpHeaders &headers, const HttpBodyPtr<> &body,
          Timeout timeout = {}, const JsonSettings &settings = {}) {
    return Deserialize<Res>(service.Post(endpoint, SetHeaders(headers), body, timeout), settings);
}

template <typename Res>
auto Put(IHttpService &service, const Uri &endpoint, const HttpHeaders &headers, const HttpBodyPtr<> &body,
         Timeout timeout = {}, const JsonSettings &settings = {}) {
    return Deserialize<Res>(service.Put(endpoint, SetHeaders(headers), body, timeout), settings);
}

template <typename Res>
auto Patch(IHttpService &service, const Uri &endpoint, const HttpHeaders &headers, const HttpBodyPtr<> &body,
           Timeout timeout = {}, const JsonSettings &settings = {}) {
    return Deserialize<Res>(service.Patch(endpoint, SetHeaders(headers), body, timeout), settings);
}

}
