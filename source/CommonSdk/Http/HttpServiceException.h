#pragma once

#include "Foundation/Errors.h"
#include "Foundation/Format.h"

namespace Kelvane::CommonSdk {

// Thrown if a request has no usable response. A status such as 404 is no failure by itself: only the client libraries
// treat some statuses as failures.
class HttpServiceException : public Error {
public:
    explicit HttpServiceException(std::string message, std::exception_ptr innerException = nullptr)
        : Error(std::move(message), std::move(innerException)) {}
    template <typename First, typename... Others>
        requires(!std::same_as<First, std::exception_ptr>)
    HttpServiceException(std::string_view format, const First &first, const Others &...others)
        : Error(Format(format, first, others...)) {}
};

class HttpServiceTimeoutException : public HttpServiceException {
public:
    explicit HttpServiceTimeoutException(std::string message = "The operation timed out")
        : HttpServiceException(std::move(message)) {}
};

// Thrown if the request was not even tried.
class HttpServiceOfflineException : public HttpServiceTimeoutException {
public:
    explicit HttpServiceOfflineException(std::string message = "Offline")
        : HttpServiceTimeoutException(std::move(message)) {}
};

class HttpServiceUnauthorizedException : public HttpServiceException {
public:
    explicit HttpServiceUnauthorizedException(std::string message = "Unauthorized")
        : HttpServiceException(std::move(message)) {}
};

class HttpServiceNotFoundException : public HttpServiceException {
public:
    explicit HttpServiceNotFoundException(std::string message = "Not found")
        : HttpServiceException(std::move(message)) {}
};

class HttpServiceBadRequestException : public HttpServiceException {
public:
    explicit HttpServiceBadRequestException(std::string message = "Bad request")
        : HttpServiceException(std::move(message)) {}
};

// Whether the exception of a future is a `Kind`, or of a subclass.
template <typename Kind>
bool IsFailureOf(const std::exception_ptr &error) {
    try {
        if (error)
            std::rethrow_exception(error);
    } catch (const Kind &) {
        return true;
    } catch (...) {
    }
    return false;
}

}
