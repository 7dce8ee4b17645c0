/*
 * Wraps an engine so that failures become log entries and plain results. A constructor loads the
 * program, compiling it first if it is given as text; evaluate then runs it against the data, and
 * evaluateBoolean reduces that result to true or false.
 */
#include "GameServices/expr/ExpressionEvaluator.h"

#include "Foundation/Time.h"
#include "GameServices/expr/EngineParser.h"
#include "GameServices/log/Logger.h"
#include "GameServices/system/TimeService.h"

namespace gs::expr {

namespace {

struct TimeOfServers final : system::DefaultTimeService {
    int64_t EpochMilliseconds() const override { return ServersTime::Now().UnixMilliseconds(); }
};

const system::TimeService &DefaultTime() {
    // Created on first use and kept until the program exits, as the engine needs a time service
    // that outlives it.
    static const TimeOfServers service;
    return service;
}

// Call this only from a catch block; elsewhere std::current_exception is null.
void LogFailedEvaluation() {
    LoggerFactory::GetLogger("gs.expr.ExpressionEvaluator").Warn("Error during eval", std::current_exception());
}

}

ExpressionEvaluator::ExpressionEvaluator(const system::TimeService &timeService, const Bytes &program)
    : engine(timeService) {
    engine.load(program);
}

ExpressionEvaluator::ExpressionEvaluator(const Bytes &program) : ExpressionEvaluator(DefaultTime(), program) {}

ExpressionEvaluator::ExpressionEvaluator(const system::TimeService &timeService, std::string_view expression)
    : engine(timeService) {
    // The object is still constructed after a failure, with no program loaded.
    try {
        engine.load(EngineParser().parse(expression));
    } catch (const Error &) {
        LogFailedEvaluation();
    }
}

ExpressionEvaluator::ExpressionEvaluator(std::string_view expression)
    : ExpressionEvaluator(DefaultTime(), expression) {}

Value ExpressionEvaluator::evaluate(const Dictionary &globalData, const Dictionary &localData, bool strict) {
    try {
        return engine.evaluate(globalData, localData, strict);
    } catch (const Error &) {
        LogFailedEvaluation();
        return nullptr;
    }
}

bool ExpressionEvaluator::evaluateBoolean(const Dictionary &globalData, const Dictionary &localData, bool strict) {
    static constexpr std::string_view denials[] = {"false", "False", "0", "no", "No", "undefined"};
    const Value value = evaluate(globalData, localData, strict);
    if (value.IsText())
        return std::ranges::find(denials, value.AsText()) == std::end(denials);
    // A failed evaluation arrives as null and so gives false. Lists and dictionaries are true
    // whatever they contain.
    return value.IsNumber() || value.Is<bool>() ? Engine::toBoolean(value) : !value.IsNull();
}

}
