#pragma once

#include "Foundation/Format.h"

#include <cstdint>
#include <exception>
#include <string>
#include <string_view>

namespace Kelvane::CommonSdk {

// An error with an optional code. Each client library derives an APIError of its own, so that callers can tell which
// library failed.
class CodedError : public Error {
public:
    CodedError() : CodedError("General Error") {}
    explicit CodedError(std::string message) : CodedError(0, std::move(message)) {}
    explicit CodedError(int32_t code) : CodedError(code, "Error with code.") {}
    CodedError(int32_t code, std::string message) : Error(std::move(message)), code(code) {}
    // Fills the arguments into the format. An exception among them becomes the cause of this error.
    template <typename... Arguments>
        requires(sizeof...(Arguments) > 0)
    explicit CodedError(std::string_view format, const Arguments &...arguments)
        : Error(Format(format, Printable(arguments)...), FindException(arguments...)) {}

    int32_t Code() const { return code; }

    // Returns the last argument that is an exception, or null.
    template <typename... Arguments>
    static std::exception_ptr FindException(const Arguments &...arguments) {
        std::exception_ptr found;
        (
            [&] {
                if constexpr (IsException<Arguments>)
                    found = arguments ? arguments : found;
            }(),
            ...);
        return found;
    }

private:
    template <typename T>
    static constexpr bool IsException = std::same_as<T, std::exception_ptr>;

    // The exception's text is only made if the format uses it.
    struct PrintableException {
        const std::exception_ptr &exception;
        friend std::string ToText(const PrintableException &printable) { return Describe(printable.exception); }
    };

    template <typename T>
    static decltype(auto) Printable(const T &argument) {
        if constexpr (IsException<T>)
            return PrintableException{argument};
        else
            return (argument);
    }

    int32_t code = 0;
};

// The error of the common library and of the client libraries built on it.
class APIError : public CodedError {
    using CodedError::CodedError;
};

}
