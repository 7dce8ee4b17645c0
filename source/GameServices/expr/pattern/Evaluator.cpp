/*
 * Runs the condition through an ExpressionParser and reads the final text as a boolean. Exceptions
 * that don't derive from Error pass on to the caller.
 */
#include "GameServices/expr/pattern/Evaluator.h"

#include "GameServices/expr/pattern/RewritingParsers.h"
#include "GameServices/log/Logger.h"

namespace gs::expr::pattern {

bool DefaultEvaluator::evaluateBoolean() {
    try {
        return BaseParser::convertToBoolean(ExpressionParser(expression, data).parse());
    } catch (const Error &) {
        LoggerFactory::GetLogger("gs.expr.DefaultEvaluator").Warn("Error during eval", std::current_exception());
        return false;
    }
}

}
