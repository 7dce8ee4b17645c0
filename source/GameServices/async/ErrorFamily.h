#pragma once

#include "GameServices/async/AsyncOpHelper.h"

// An error class for each of the backend's error codes, so that callers can tell the errors apart. Each client declares
// a base class, Family, whose constructor takes the code; ErrorOf derives from it.
namespace gs::async {

template <typename Family, auto code>
class ErrorOf final : public Family {
public:
    ErrorOf() : Family(code) {}
    // For a Family whose constructor also takes a message.
    explicit ErrorOf(std::string message) : Family(code, std::move(message)) {}
};

// Returns null for a code that is not between first and last.
template <typename Family, auto first, auto last>
APIErrorPtr CreateError(int32_t code) {
    constexpr int32_t number = static_cast<int32_t>(first);
    if (code == number)
        return std::make_shared<ErrorOf<Family, first>>();
    if constexpr (first == last)
        return nullptr;
    else
        return CreateError<Family, static_cast<decltype(first)>(number + 1), last>(code);
}

}
