#pragma once

#include "Foundation/Errors.h"
#include "Foundation/Format.h"

// What the operations of the live-event client fail with, besides the failures of HTTP.
namespace Kelvane::GemSdk {

class GemException : public Error {
public:
    explicit GemException(std::string message, std::exception_ptr innerException = nullptr)
        : Error(std::move(message), std::move(innerException)) {}
    template <typename First, typename... Others>
        requires(!std::same_as<First, std::exception_ptr>)
    GemException(std::string_view format, const First &first, const Others &...others)
        : Error(Format(format, first, others...)) {}
};

// The event's state does not allow the operation.
class GemStateException : public GemException {
    using GemException::GemException;
};

// The service knows no such event, or the event no such reward.
class GemNotFoundException : public GemException {
    using GemException::GemException;
};

// The service cannot be reached, and the device has no copy.
class GemOfflineEventNotFound : public GemException {
    using GemException::GemException;
};

}
