#pragma once

#include <cstdint>

namespace Norvex {

// An operator that designers choose to compare two numbers.
enum class ComparisonOperator : int32_t {
    Equals,
    NotEquals,
    GreaterThan,
    GreaterThanOrEquals,
    LessThan,
    LessThanOrEquals
};

// Returns false for an unknown operator.
bool Compare(int64_t left, ComparisonOperator op, int64_t right);

}
