/*
 * Times one expression, evaluated by the client's evaluator and by muParser on the same numbers,
 * with the objects of both built before the measured loop.
 */
#include "GameServices/expr/ExpressionEvaluator.h"

#include <benchmark/benchmark.h>
#include <muParser.h>

// With a = 4 and b = 3 this gives 4 * 2 + 3 = 11, so the comparison holds.
static constexpr const char *benchmarkedExpression = "a * 2 + b > 10";

static void EvaluateExpression(benchmark::State &state) {
    gs::expr::ExpressionEvaluator evaluator(benchmarkedExpression);
    const Dictionary data{{"a", 4}, {"b", 3}};
    for (auto _ : state)
        benchmark::DoNotOptimize(evaluator.evaluate(data));
}
BENCHMARK(EvaluateExpression);

// This parser calculates only with doubles, and needs the addresses of the variables beforehand.
static void EvaluateExpressionWithMuparser(benchmark::State &state) {
    double a = 4, b = 3;
    mu::Parser parser;
    parser.DefineVar("a", &a);
    parser.DefineVar("b", &b);
    parser.SetExpr(benchmarkedExpression);
    for (auto _ : state)
        benchmark::DoNotOptimize(parser.Eval());
}
BENCHMARK(EvaluateExpressionWithMuparser);
