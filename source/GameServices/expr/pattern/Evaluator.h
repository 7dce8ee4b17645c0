#pragma once

#include "Foundation/Value.h"

namespace gs::expr::pattern {

// A yes-or-no condition.
class Evaluator {
public:
    virtual ~Evaluator() = default;
    virtual bool evaluateBoolean() = 0;
};

// Evaluates a condition in the older language of campaign limitations, which RewritingParsers.h describes. A failure is
// logged as a warning, and gives false. The data is never changed.
class DefaultEvaluator : public Evaluator {
public:
    DefaultEvaluator(std::string expression, Dictionary data)
        : expression(std::move(expression)), data(std::move(data)) {}

    bool evaluateBoolean() override;

private:
    std::string expression;
    Dictionary data;
};

}
