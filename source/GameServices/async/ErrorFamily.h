#pragma once

#include "GameServices/async/AsyncOpHelper.h"

// The errors with which the backend refuses the operations of one client. The family is a class that is made from its
// code, and each code has a class of its own below it, by which callers tell them apart.
namespace gs::async {

template <typename Family, auto code>
class ErrorOf final : public Family {
public:
    ErrorOf() : Family(code) {}
    // In the families that take another message than the code's own.
    explicit ErrorOf(std::string message) : Family(code, std::move(message)) {}
};

// None for a code that does not lie between the two.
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
