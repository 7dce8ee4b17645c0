#pragma once

#include "GameServices/APIError.h"

namespace gs::expr {

// An expression that does not compile, or that fails while it runs.
class ExpressionError : public APIError {
public:
    ExpressionError() : APIError("Expression error") {}
    explicit ExpressionError(std::string_view message) : APIError("Expression error: " + std::string(message)) {}
    template <typename First, typename... Others>
    ExpressionError(std::string_view format, const First &first, const Others &...others)
        : ExpressionError(Format(format, first, others...)) {}
};

}
