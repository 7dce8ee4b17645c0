#pragma once

#include "CommonSdk/Http/JsonHttpService.h"

// Send a request with a ready body, and read its response as JSON, in one call on any service. The response is read as
// by JsonHttpService, but an error while reading it is passed on as it is.
namespace Kelvane::CommonSdk::JsonHttpServiceExtensions {

using Timeout = IHttpService::Timeout;

inline HttpHeaders SetHeaders(HttpHeaders headers) {
    headers.Set("Accept", "application/json");
    return headers;
}

template <typename Res>
auto Deserialize(const HttpFuture<> &future, const JsonSettings &settings) {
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
