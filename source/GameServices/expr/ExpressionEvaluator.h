#pragma once

#include "GameServices/expr/Engine.h"

namespace gs::expr {

// One expression, evaluated against data trees as often as asked. A failure is logged as a warning, and gives null or
// false, so that a bad expression from the server never stops the game.
//
//     ExpressionEvaluator unlock("stats.wins - start >= 5");
//     if (unlock.evaluateBoolean(state, variables)) ...
class ExpressionEvaluator {
public:
    // Loads a compiled program, or throws if that is not possible. The time service must outlive the evaluator; without
    // one, the servers' time is used.
    ExpressionEvaluator(const system::TimeService &timeService, const Bytes &program);
    explicit ExpressionEvaluator(const Bytes &program);
    // A text that does not compile is logged, and then every evaluation fails.
    ExpressionEvaluator(const system::TimeService &timeService, std::string_view expression);
    explicit ExpressionEvaluator(std::string_view expression);

    Value evaluate(const Dictionary &globalData, const Dictionary &localData = nullptr, bool strict = false);
    // Whether the value of the expression counts as true. Unlike within expressions (Engine::toBoolean), the texts "0"
    // and "undefined" are false, and "" and "FALSE" are true.
    bool evaluateBoolean(const Dictionary &globalData, const Dictionary &localData = nullptr, bool strict = false);

private:
    Engine engine;
};

}
