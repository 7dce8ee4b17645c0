#pragma once

#include <exception>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Compiled once, in Errors.cpp. Otherwise each file would compile them again, since the standard library's own copies
// aren't for C++20.
extern template class std::basic_string<char>;
extern template class std::vector<std::string>;

namespace Foundation {

// The base of everything this program throws. Records the call stack when it is made. To throw an error again later,
// store it as a std::exception_ptr.
class Error : public std::exception {
public:
    explicit Error(std::string message, std::exception_ptr cause = nullptr);
    Error(const Error &) = default;
    Error &operator=(const Error &) = default;
    ~Error() override;

    const char *what() const noexcept override { return message.c_str(); }
    const std::string &Message() const { return message; }
    const std::exception_ptr &Cause() const { return cause; }
    // One line for each call, innermost first. The names are looked up only here.
    std::string StackText() const;

protected:
    // For errors whose message is known only once their own fields are set.
    void SetMessage(std::string text) { message = std::move(text); }

private:
    struct Stack;

    std::string message;
    std::exception_ptr cause;
    std::shared_ptr<const Stack> stack;
};

// The kinds of errors that callers tell apart. Each describes the failure from the caller's point of view.
class ArgumentError : public Error {
    using Error::Error;
};
class ArgumentMissingError : public ArgumentError {
public:
    explicit ArgumentMissingError(std::string_view parameterName);
    const std::string &ParameterName() const { return parameterName; }

private:
    std::string parameterName;
};
class OutOfRangeError : public ArgumentError {
    using ArgumentError::ArgumentError;
};
class CastError : public Error {
    using Error::Error;
};
class FormatError : public Error {
    using Error::Error;
};
class OverflowError : public Error {
    using Error::Error;
};
class MissingReferenceError : public Error {
    using Error::Error;
};
class MissingKeyError : public Error {
    using Error::Error;
};
class DuplicateKeyError : public ArgumentError {
    using ArgumentError::ArgumentError;
};
class InvalidOperationError : public Error {
    using Error::Error;
};
class NotImplementedError : public Error {
    using Error::Error;
};
class TimeoutError : public Error {
    using Error::Error;
};

// Any error as text: its message, or the name of a foreign type that carries none.
std::string MessageOf(const std::exception_ptr &error);
// The text for a log entry: "Kind: message" and the stack, then the same for every cause.
std::string Describe(const std::exception_ptr &error);

namespace Detail {
// Turns a name that the compiler has encoded for the linker back into the name in the source.
std::string Demangle(const char *name);
}

// Returns the pointer, or throws a MissingReferenceError if it is null: for pointers that a caller handed in.
template <typename Pointer>
decltype(auto) Require(Pointer &&pointer, std::string_view name = "reference") {
    if (!pointer)
        throw MissingReferenceError("Missing " + std::string(name));
    return *std::forward<Pointer>(pointer);
}

}

// The names of Foundation are used everywhere without a prefix.
using namespace Foundation;
