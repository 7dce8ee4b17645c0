#pragma once

#include <cstdint>

namespace Norvex {

// How designers have two numbers compared.
enum class ComparisonOperator : int32_t {
    Equals,
    NotEquals,
    GreaterThan,
    GreaterThanOrEquals,
    LessThan,
    LessThanOrEquals
};

// False for an operator that is none of these.
bool Compare(int64_t left, ComparisonOperator op, int64_t right);

}
