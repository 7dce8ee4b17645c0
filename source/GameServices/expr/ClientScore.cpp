/*
 * Supplies the player's id and the score that an expression yields over the user state, using the
 * parser to compile and the evaluator to run it.
 */
#include "GameServices/expr/ClientScore.h"

#include "Foundation/Conversion.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/expr/ExpressionEvaluator.h"
#include "GameServices/expr/Parser.h"
#include "GameServices/state/StateManager.h"

namespace gs::expr {

OptionalText ClientScore::UserId() const {
    const OptionalText socialId = stateMgr.SocialId();
    return socialId ? socialId : backend.ClientId();
}

std::optional<int64_t> ClientScore::Evaluate(std::string_view expression) const {
    const Value score = ExpressionEvaluator(time, parser.parse(expression)).evaluate(stateMgr.UserState());
    // A null result stays apart from a score of 0: it becomes nullopt and is not converted.
    return score.IsNull() ? std::nullopt : std::optional(Convert<int64_t>(score));
}

}
