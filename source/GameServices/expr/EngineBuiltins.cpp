/*
 * Runs the functions that an expression can call by name, such as sum or weekOf. Engine::call
 * reads the name and the argument count from the program, finds the name in a table and pushes the
 * one result. The table holds the number of arguments and the value for a call that lacks its
 * argument. Its entries pop their argument from the engine's stack, turn it into numbers, booleans
 * or a period, and fold or measure it. The time functions count milliseconds since 1970 and add
 * the zone offset where they need local time.
 */
#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "GameServices/data/Data.h"
#include "GameServices/expr/Engine.h"
#include "GameServices/expr/ExpressionError.h"
#include "GameServices/system/TimeService.h"

#include <numeric>

namespace gs::expr {

namespace {

constexpr int64_t HourMs = 3'600'000;
constexpr int64_t DayMs = 24 * HourMs;
constexpr int64_t WeekMs = 7 * DayMs;
// Weeks begin on Sunday, and 1970 began on a Thursday.
constexpr int64_t SundayToEpochMs = 4 * DayMs;
constexpr double LargestDouble = std::numeric_limits<double>::max();

// Starts from the first item, as subtraction and division need: diff of 10, 3 and 2 is 10 - 3 - 2
// = 5. An empty list has no first item and gives T(), so 0 for numbers, and false for "and" as
// well as "or".
template <typename T, typename Step>
T FoldFromFirst(const std::vector<T> &items, Step step) {
    return items.empty() ? T() : std::accumulate(items.begin() + 1, items.end(), T(items.front()), step);
}

// The start is a double even where a caller passes 0 or 1. std::accumulate adds up in the type of
// its start, so an int would lose the fractions at each step.
template <typename Step>
double Fold(const std::vector<double> &numbers, double start, Step step) {
    return std::accumulate(numbers.begin(), numbers.end(), start, step);
}

// A NaN on either side wins: on the left by the test, on the right because comparing with it is
// false. So one NaN in the list makes the result NaN, wherever it stands. An empty list leaves the
// start value of the fold, LargestDouble for min.
double Smaller(double left, double right) { return left < right || std::isnan(left) ? left : right; }
double Larger(double left, double right) { return left > right || std::isnan(left) ? left : right; }

// An empty list divides 0 by 0.0, which gives NaN and not an error.
double Mean(const std::vector<double> &numbers) { return Fold(numbers, 0, std::plus()) / double(numbers.size()); }

int32_t LengthOf(const Value &value) {
    if (value.IsList())
        return int32_t(value.AsList().Count());
    if (value.IsDictionary())
        return int32_t(value.AsDictionary().Count());
    return value.IsText() ? int32_t(Utf16Length(value.AsText())) : 1;
}

// Needs local and date to be the same moment. Days of the month and year count from 1, so one is
// taken off before they become milliseconds. An unknown period gives nullopt.
std::optional<int64_t> msSinceStart(std::string_view period, int64_t local, const DateTime &date) {
    const int64_t sinceMidnight = date.TimeOfDay().Ticks() / TimeSpan::TicksPerMillisecond;
    if (period == "day")
        return sinceMidnight;
    // At local 0, a Thursday, this gives 4 days, the time since the Sunday before. Without the
    // shift, weeks would begin on Thursdays.
    if (period == "week")
        return (local + SundayToEpochMs) % WeekMs;
    if (period == "fortnight")
        return (local + SundayToEpochMs) % (2 * WeekMs);
    if (period == "month")
        return (date.Day() - 1) * DayMs + sinceMidnight;
    if (period == "year")
        return (date.DayOfYear() - 1) * DayMs + sinceMidnight;
    if (period == "epoch")
        return local;
    return std::nullopt;
}

// Week 0 begins on the first Sunday of the month or year; the days before are week -1.
int weekNum(const DateTime &date, int dayOfPeriod) {
    // The day number of the latest Sunday, today included. On Wednesday the 10th it is 10 - 3 = 7,
    // and 6 / 7 gives week 0; on Sunday the 14th it is 14, and 13 / 7 gives week 1. On Wednesday
    // the 3rd it is 0, before the first Sunday, hence -1.
    const int lastSunday = dayOfPeriod - int(date.DayOfWeek());
    return lastSunday < 1 ? -1 : (lastSunday - 1) / 7;
}

// floor rounds down below zero too, so a moment just before the epoch is in unit -1, where an
// integer division would give 0.
double WholeUnits(int64_t milliseconds, int64_t unit) { return std::floor(double(milliseconds) / double(unit)); }

// How many whole units, such as days, have passed since the period began, at that local time.
std::optional<double> UnitsOf(std::string_view unit, std::string_view period, int64_t local) {
    const DateTime date = DateTime::FromUnixMilliseconds(local);
    if (unit == "week") {
        // The - 1 matches weekNum: the first day of 1970 is 4 days into its week and gives 0 - 1 =
        // -1, and the Sunday three days later gives 1 - 1 = 0.
        if (period == "epoch")
            return WholeUnits(local + SundayToEpochMs, WeekMs) - 1;
        if (period == "month" || period == "year")
            return weekNum(date, period == "month" ? date.Day() : date.DayOfYear());
    } else if (unit == "month") {
        // Counts calendar months, whatever their length: March 1971 is 2 in its year, and 2 + 12 =
        // 14 since the epoch.
        if (period == "year" || period == "epoch")
            return date.Month() - 1 + (period == "epoch" ? (date.Year() - 1970) * 12 : 0);
    } else if (const std::optional<int64_t> passed = msSinceStart(period, local, date)) {
        // At 05:30 on a Monday, the hour of "week" is 29.5 rounded down to 29. The unit "time"
        // stays in milliseconds.
        return WholeUnits(*passed, unit == "day" ? DayMs : unit == "hour" ? HourMs : 1);
    }
    return std::nullopt;
}

}

// The functions that an expression can call. Each call is an object of this class.
class Engine::Builtins {
public:
    Builtins(Engine &engine, std::string_view name) : engine(engine), name(name) {}

    Value call(int32_t count);

private:
    // The result of a call that lacks its argument.
    enum class Default { Null, Zero, False };
    // run is called only after checkArgs has confirmed argumentCount arguments, so it can pop its
    // argument without a check.
    struct builtin {
        std::string_view name;
        int32_t argumentCount;
        Default fallback;
        Value (*run)(Builtins &call);
    };
    // The definition takes its bound from here. One more entry does not compile until this number
    // grows, and a number too large would leave entries with an empty name and a null run.
    static const builtin builtinsTable[20];

    // Returns whether the call has enough arguments. Outside a strict evaluation, surplus ones are dropped.
    bool checkArgs(int32_t count, int32_t required);

    std::vector<Value> elements();
    std::vector<double> numbers();
    std::vector<bool> booleans();
    int64_t now() const { return engine.timeService.EpochMilliseconds(); }
    int64_t zoneOffset() const { return engine.timeService.TimeZoneOffsetMs(); }
    double evalTimeExpr(std::string_view unit);
    bool isDefined();

    Engine &engine;
    // A view of the string that Engine::call refers to, so this object must not outlive that call.
    const std::string_view name;
};

// clang-format off
const Engine::Builtins::builtin Engine::Builtins::builtinsTable[] = {
    {"len",          1, Default::Zero,  [](Builtins &call) -> Value { return LengthOf(call.engine.popStack()); }},
    {"sum",          1, Default::Null,  [](Builtins &call) -> Value { return Fold(call.numbers(), 0, std::plus()); }},
    {"diff",         1, Default::Null,  [](Builtins &call) -> Value { return FoldFromFirst(call.numbers(), std::minus()); }},
    {"prod",         1, Default::Null,  [](Builtins &call) -> Value { return Fold(call.numbers(), 1, std::multiplies()); }},
    {"quotient",     1, Default::Null,  [](Builtins &call) -> Value { return FoldFromFirst(call.numbers(), std::divides()); }},
    {"min",          1, Default::Null,  [](Builtins &call) -> Value { return Fold(call.numbers(), LargestDouble, Smaller); }},
    {"max",          1, Default::Null,  [](Builtins &call) -> Value { return Fold(call.numbers(), -LargestDouble, Larger); }},
    {"avg",          1, Default::Null,  [](Builtins &call) -> Value { return Mean(call.numbers()); }},
    {"and",          1, Default::Null,  [](Builtins &call) -> Value { return FoldFromFirst(call.booleans(), std::logical_and<bool>()); }},
    {"or",           1, Default::Null,  [](Builtins &call) -> Value { return FoldFromFirst(call.booleans(), std::logical_or<bool>()); }},
    {"now",          0, Default::Null,  [](Builtins &call) -> Value { return call.now(); }},
    // This isn't the UTC time, which is now(), but published expressions rely on it.
    {"nowUTC",       0, Default::Null,  [](Builtins &call) -> Value { return call.now() - call.zoneOffset(); }},
    {"timeOfDay",    0, Default::Null,  [](Builtins &call) -> Value { return (call.now() + call.zoneOffset()) % DayMs; }},
    {"timeOfDayUTC", 0, Default::Null,  [](Builtins &call) -> Value { return call.now() % DayMs; }},
    // The functions from timeOf to monthOf return how many milliseconds, hours, days and so on have passed since a
    // period began, in local time. The periods are "day", "week", "fortnight", "month", "year" and "epoch".
    {"timeOf",       1, Default::Zero,  [](Builtins &call) -> Value { return call.evalTimeExpr("time"); }},
    {"hourOf",       1, Default::Zero,  [](Builtins &call) -> Value { return call.evalTimeExpr("hour"); }},
    {"dayOf",        1, Default::Zero,  [](Builtins &call) -> Value { return call.evalTimeExpr("day"); }},
    {"weekOf",       1, Default::Zero,  [](Builtins &call) -> Value { return call.evalTimeExpr("week"); }},
    {"monthOf",      1, Default::Zero,  [](Builtins &call) -> Value { return call.evalTimeExpr("month"); }},
    {"defined",      1, Default::False, [](Builtins &call) -> Value { return call.isDefined(); }},
};
// clang-format on

void Engine::call() {
    const std::string &name = getName();
    pushStack(Builtins(*this, name).call(getInt32()));
}

Value Engine::Builtins::call(int32_t count) {
    const builtin *function = std::ranges::find(builtinsTable, name, &builtin::name);
    if (function == std::end(builtinsTable))
        throw ExpressionError("Undefined function {0}", name);
    if (checkArgs(count, function->argumentCount))
        return function->run(*this);
    // Reached with too few arguments outside a strict evaluation: len() gives 0, sum() null and
    // defined() false. Nothing is left to pop, as no function takes more than one argument.
    return function->fallback == Default::Zero    ? Value(0)
           : function->fallback == Default::False ? Value(false)
                                                  : Value();
}

bool Engine::Builtins::checkArgs(int32_t count, int32_t required) {
    if (count != required && engine.strict())
        throw ExpressionError("Wrong # arguments to {0}: {1}", name, count);
    // The last argument is on top, so the surplus goes first: sum(a, b) pops b and works on a.
    for (; count > required; --count)
        engine.popStack();
    return count == required;
}

std::vector<Value> Engine::Builtins::elements() {
    std::optional<std::vector<Value>> found = engine.elementsOf(engine.popStack());
    if (!found)
        throw ExpressionError("Argument to {0} not an array, object, or number", name);
    return *std::move(found);
}

std::vector<double> Engine::Builtins::numbers() {
    std::vector<double> converted;
    for (const Value &element : elements())
        converted.push_back(Convert<double>(element));
    return converted;
}

std::vector<bool> Engine::Builtins::booleans() {
    std::vector<bool> converted;
    for (const Value &element : elements()) {
        // A text that reads as a number counts by its value, so "0" is false and "2" is true.
        // Other elements are left to Convert.
        const std::optional<double> number = element.IsText() ? TryParse<double>(element.AsText()) : std::nullopt;
        converted.push_back(number ? *number != 0 : Convert<bool>(element));
    }
    return converted;
}

double Engine::Builtins::evalTimeExpr(std::string_view unit) {
    // Stays in a variable because period can be a view of its text, which the error message still
    // needs.
    const Value argument = engine.popStack();
    const std::string_view period = argument.IsText() ? argument.AsText() : "";
    if (const std::optional<double> units = UnitsOf(unit, period, now() + zoneOffset()))
        return *units;
    throw ExpressionError("Unable to evaluate '{0}' of '{1}'!", unit, period);
}

// Looks a path given as text up in the global data, then in the local data, and skips a null tree.
// EngineParser compiles defined(a.b) to instructions of its own instead of this call.
bool Engine::Builtins::isDefined() {
    const Value path = engine.popStack();
    const auto isIn = [&](const Dictionary &root) { return root && data::Data::Has(root, path.AsText()); };
    return path.IsText() && (isIn(engine.globalData) || isIn(engine.localData));
}

}
