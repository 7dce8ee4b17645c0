/*
 * Evaluates a comparison whose operator is chosen at run time, and registers the operators under
 * their names.
 */
#include "Engine/Utilities/Comparison.h"

#include "Foundation/Describe.h"

namespace Norvex {

bool Compare(int64_t left, ComparisonOperator op, int64_t right) {
    switch (op) {
    case ComparisonOperator::Equals:
        return left == right;
    case ComparisonOperator::NotEquals:
        return left != right;
    case ComparisonOperator::GreaterThan:
        return left > right;
    case ComparisonOperator::GreaterThanOrEquals:
        return left >= right;
    case ComparisonOperator::LessThan:
        return left < right;
    case ComparisonOperator::LessThanOrEquals:
        return left <= right;
    }
    // An enum variable can hold a number that matches no case; without this line, the function
    // would then end without a value.
    return false;
}

// A new operator needs an entry here as well as a case in Compare.
DESCRIBED_ENUM(ComparisonOperator, "Norvex.ComparisonOperator", {"Equals", ComparisonOperator::Equals},
               {"NotEquals", ComparisonOperator::NotEquals}, {"GreaterThan", ComparisonOperator::GreaterThan},
               {"GreaterThanOrEquals", ComparisonOperator::GreaterThanOrEquals},
               {"LessThan", ComparisonOperator::LessThan}, {"LessThanOrEquals", ComparisonOperator::LessThanOrEquals})

}
