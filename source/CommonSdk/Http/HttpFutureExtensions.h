#pragma once

#include "CommonSdk/Http/HttpService.h"

#include <set>

// Handlers for particular statuses. Each returns a future of the same response, so that they can be chained; a failed
// future skips them all.
//
//     future = OnStatus(future, 200, 300, show);
//     future = OnStatus(future, HttpStatusCode::NotFound, forget);
//     OnUnhandledStatus(future, complain);
namespace Kelvane::CommonSdk {

enum class HttpStatusCode : int32_t {
    OK = 200,
    Created = 201,
    Accepted = 202,
    NoContent = 204,
    MultipleChoices = 300,
    NotModified = 304,
    BadRequest = 400,
    Unauthorized = 401,
    Forbidden = 403,
    NotFound = 404,
    Conflict = 409,
    Gone = 410,
    PreconditionFailed = 412,
    TooManyRequests = 429,
    InternalServerError = 500,
    BadGateway = 502,
    ServiceUnavailable = 503,
    GatewayTimeout = 504,
};

// Lets OnStatus take a status as a number or as an HttpStatusCode.
struct HttpStatus {
    HttpStatus(int32_t code) : code(code) {}
    HttpStatus(HttpStatusCode code) : code(int32_t(code)) {}
    auto operator<=>(const HttpStatus &) const = default;

    int32_t code;
};

struct HttpFutureExtensions {
    // The key in the context of a response that marks it as handled.
    static constexpr std::string_view ContextKey =
        "Kelvane.CommonSdk.Http.Extensions.HttpFutureExtensions.StatusHandled";

    template <typename T, typename Test, typename F>
    static HttpFuture<T> OnStatus(const HttpFuture<T> &future, Test matches, F act) {
        return future->Then([matches, act = std::move(act)](const HttpResponsePtr<T> &response) mutable {
            if (matches(HttpStatus(response->StatusCode()))) {
                response->SetContext(ContextKey, true);
                act(response);
            }
            return response;
        });
    }
};

template <typename T, typename F>
HttpFuture<T> OnStatus(const HttpFuture<T> &future, HttpStatus status, F act) {
    return HttpFutureExtensions::OnStatus(
        future, [status](HttpStatus found) { return found == status; }, std::move(act));
}

template <typename T, typename F>
HttpFuture<T> OnStatus(const HttpFuture<T> &future, const std::set<HttpStatus> &statusSet, F act) {
    return HttpFutureExtensions::OnStatus(
        future, [statusSet](HttpStatus found) { return statusSet.contains(found); }, std::move(act));
}

// Handles responses with a status from the minimum up to, but without, the maximum.
template <typename T, typename F>
HttpFuture<T> OnStatus(const HttpFuture<T> &future, HttpStatus minStatus, HttpStatus maxStatus, F act) {
    return HttpFutureExtensions::OnStatus(
        future, [=](HttpStatus found) { return minStatus <= found && found < maxStatus; }, std::move(act));
}

// Handles a response that no handler before this one has taken.
template <typename T, typename F>
HttpFuture<T> OnUnhandledStatus(const HttpFuture<T> &future, F act) {
    return future->Then([act = std::move(act)](const HttpResponsePtr<T> &response) mutable {
        if (!response->template GetContext<bool>(HttpFutureExtensions::ContextKey))
            act(response);
        return response;
    });
}

}
