#pragma once

#include "Foundation/Format.h"

#include <cstdint>
#include <exception>
#include <string>
#include <string_view>

namespace Kelvane::CommonSdk {

// An error that may carry a code. Each client library derives an APIError of its own from it, so that callers can tell
// whose failure they catch.
class CodedError : public Error {
public:
    CodedError() : CodedError("General Error") {}
    explicit CodedError(std::string message) : CodedError(0, std::move(message)) {}
    explicit CodedError(int32_t code) : CodedError(code, "Error with code.") {}
    CodedError(int32_t code, std::string message) : Error(std::move(message)), code(code) {}
    // Fills the format; an exception among the arguments is the cause of this error.
    template <typename... Arguments>
        requires(sizeof...(Arguments) > 0)
    explicit CodedError(std::string_view format, const Arguments &...arguments)
        : Error(Format(format, Printable(arguments)...), FindException(arguments...)) {}

    int32_t Code() const { return code; }

    // The last argument that is an exception, or none.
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

    // Described only where the format asks for it.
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
