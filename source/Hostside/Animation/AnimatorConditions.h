/*
 * Tests one condition of a transition against a parameter's value as a double: zero counts as not
 * set, any other number as set.
 */
#pragma once

#include "Hostside/Animation/AnimatorController.h"

namespace Hostside {

inline bool IsMet(const AnimatorGraph::Condition &condition, double value) {
    using enum AnimatorTransitions::Condition::Comparison;
    switch (condition.comparison) {
    case IsSet:
        return value != 0;
    case IsNotSet:
        return value == 0;
    case Less:
        return value < condition.number;
    case AtMost:
        return value <= condition.number;
    case Greater:
        return value > condition.number;
    case AtLeast:
        return value >= condition.number;
    /* The match is exact, so a Float parameter needs a number rounded to float. */
    case Equal:
        return value == condition.number;
    case NotEqual:
        return value != condition.number;
    }
    return false;
}

}
