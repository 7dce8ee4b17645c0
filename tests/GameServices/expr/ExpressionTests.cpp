/*
 * Checks two evaluators of text expressions. For the first, EngineParser compiles text to bytes
 * and Engine loads and runs them against globals and locals; ExpressionEvaluator logs failures of
 * evaluation and answers false or null instead of throwing. The second, in pattern, works on the
 * text itself, replacing references and loops until an answer is left. Run and FailureOf share one
 * engine within a test, so each case also shows that nothing of the case before it lingers.
 */
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "GameServices/RecordedLog.h"
#include "GameServices/expr/EngineParser.h"
#include "GameServices/expr/ExpressionError.h"
#include "GameServices/expr/ExpressionEvaluator.h"
#include "GameServices/expr/pattern/Evaluator.h"
#include "GameServices/system/TimeService.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace gs::expr {

namespace {

// Each '#' is replaced by the text, so Repeated("(", 3) gives "(((".
std::string Repeated(std::string_view text, int times) { return Replace(std::string(size_t(times), '#'), "#", text); }

struct ExpressionTest : testing::Test {
    Value Run(std::string_view text, bool strict = false) {
        engine.load(EngineParser().parse(text));
        return engine.evaluate(globals, locals, strict);
    }
    // The error's message, without the words with which all of them begin.
    std::string FailureOf(std::string_view text, bool strict = false) {
        // A run that succeeds gives text too, so a missing error shows up as a mismatch with the
        // value in it.
        try {
            return "gave " + Json::Stringify(Run(text, strict));
        } catch (const Error &error) {
            return Replace(error.Message(), "Expression error: ", "");
        }
    }

    // A Wednesday, 15:30 at UTC+2.
    ManualClock clock{DateTime(2018, 3, 14, 13, 30), *TimeZone::Find("Europe/Athens")};
    system::DefaultTimeService time;
    Engine engine{time};
    Dictionary globals = Json::Parse(R"({"a": 5, "both": 1, "xs": [12, 3, "2"], "none": [], "flags": [true, "0"],
                                         "d": {"b": null, "true": [7]}, "holes": [null]})")
                             .AsDictionary();
    Dictionary locals{{"both", 2}, {"small", uint8_t(200)}, {"half", 0.5f}};
};

}

TEST_F(ExpressionTest, CompilesToTheAgreedBytes) {
    Bytes program = EngineParser().parse("1 + x");
    EXPECT_EQ(ToHex(program), "01000000140000001c000000002100000000010001000000017801000000"
                              "10000000123000010000000000000000");
    // The program has 43 bytes, and every shorter length from 0 to 42 must be refused on loading.
    for (size_t length = 0; length < program.size(); ++length)
        EXPECT_THROW(engine.load(ByteView(program.data(), length)), Error) << length;
    // The version starts in the first byte. A wrong one makes the constructor throw, unlike the
    // failures of evaluation that are logged.
    program[0] = 2;
    EXPECT_THAT([&] { ExpressionEvaluator{program}; },
                testing::ThrowsMessage<ExpressionError>("Expression error: Compiled version 2 not 1"));
}

// Powers group from the right and bind before the minus sign: 2 ** 3 ** 2 is 2 ** 9, and -2 ** 2
// is -4. Integer sums wrap, so the largest int64 plus 1 is the smallest, and its remainder by -1
// has to be 0, where the plain C++ operation would overflow. A remainder by 0 gives back the left
// side. With null on its left, + gives text; on its right, null adds nothing.
TEST_F(ExpressionTest, Evaluates) {
    // A number loops as a list of one, so "for y in 2" runs once with y as 2. With 12, 3 and "2"
    // in xs, diff gives 12 - 3 - 2 = 7 and quotient 12 / 3 / 2 = 2. Days and months count from 0
    // in local time: the 14th at 15:30 is hour 13 * 24 + 15 = 327 of the month, and March 2018 is
    // month 48 * 12 + 2 = 578 since 1970.
    const std::pair<const char *, Value> cases[] = {
        {"a-1", int64_t(4)},
        {"1e-1 > 0 ? -0x10 : 0", int64_t(-16)},
        {"0xFFFFFFFFFFFFFFFF", int64_t(-1)},
        {"5. + .5 + 3f", 8.5},
        {"2 ** 3 ** 2", 512.0},
        {"-2 ** 2", -4.0},
        {"1 + 2 * 3 - 4 - 1", int64_t(2)},
        {"7 / 2", 3.5},
        {R"("9" / true)", 9.0},
        {"-7 % 2", int64_t(-1)},
        {"7 % 0", int64_t(7)},
        {"(9223372036854775807 + 1) % -1", int64_t(0)},
        {"small + small", int64_t(400)},
        {"-half * 1.0 + 1", 0.5},
        {"both * 10 + ::both", int64_t(21)},
        {R"("x-y \"a+b\" \\"+(a-1)+true)", R"(x-y "a+b" \4True)"},
        {R"("\u00e9\x41\q\t\ud83c\udf53")", "éAq\t🍓"},
        {"missing + 1", "1"},
        {"1 + missing", int64_t(1)},
        {"0 == null && !(null == 0) && 1 == 1.0 && true != 1 && xs == xs && none != (for x in none: x)", true},
        {"!a == 5", false},
        {"1 < 2 == 3 >= 3", true},
        {R"("" || "No" || "FALSE" || 0.0 || null)", false},
        {R"("0" && undefined && none)", true},
        {"a < 3 ? 1 : a <= 5 ? 2 : 3", int64_t(2)},
        {R"(d["true"][1 - 1] == 7)", true},
        {"defined(d.b) && !defined(d.c) && !defined(xs[3]) && !defined()", true},
        {"1 + (defined(d[a + len(for x in xs: no.such)]) ? 1 : 0) + no.such", int64_t(1)},
        {"for x in xs: (for y in 2: x / y)", List{List{6.0}, List{1.5}, List{1.0}}},
        {"len(for x in d: x) + len(\"é🍓\") + len(null) + len()", int64_t(6)},
        {"sum(xs, 9)", 17.0},
        {"diff(xs)", 7.0},
        {"prod(xs) + quotient(xs)", 74.0},
        {"min(xs) * 100 + max(xs) + avg(a)", 217.0},
        {"min(none)", std::numeric_limits<double>::max()},
        {"or(flags) && !and(flags) && !and(none)", true},
        {"now() - nowUTC() == 7200000 && timeOfDay() - timeOfDayUTC() == 7200000", true},
        {R"(timeOf("day"))", 55'800'000.0},
        {R"(hourOf("month"))", 327.0},
        {R"(dayOf("week") * 100 + dayOf("fortnight"))", 310.0},
        {R"(dayOf("year"))", 72.0},
        {R"(weekOf("month") * 100 + weekOf("year"))", 109.0},
        {R"(weekOf("epoch"))", 2514.0},
        {R"(monthOf("epoch") * 100 + monthOf("year"))", 57'802.0},
    };
    for (const auto &[text, expected] : cases) {
        const Value value = Run(text);
        EXPECT_TRUE(value == expected) << text << " gave " << Json::Stringify(value);
    }
}

TEST_F(ExpressionTest, SaysWhatIsWrong) {
    // In "1e-5 + a-1" two operands meet as in "1 2", though "a-1" alone is a subtraction. The loop
    // over 1 - x fails at the third item, the text "2", which sum and diff do accept as a number.
    // The three long texts must be stopped by a limit before recursion uses up the stack.
    const std::pair<std::string, const char *> cases[] = {
        {"1 2", "token=integer"},
        {"1e-5 + a-1", "token=integer"},
        {"a = 1", "token=="},
        {"a # 1", "Unexpected #"},
        {"(a\r)", "Unexpected \r"},
        {"\"open\\", "Unexpected end of string"},
        {"0x", "Cannot parse hex: 0x"},
        {"1e", "Cannot parse float: 1e"},
        {"9223372036854775808", "Cannot parse integer: 9223372036854775808"},
        {"d.true", "Unexpected keyword (expected identifier)"},
        {"defined(::a)", "Unexpected :: (expected identifier)"},
        {"for x of xs: x", "Unexpected identifier (expected 'in')"},
        {"1 +", "Stack underflow!"},
        {"()", "Stack underflow!"},
        {"1 + \"a\"", "Cannot do 1 + a"},
        {"~1", "Bitwise-not not implemented yet"},
        {"Sum(xs)", "Undefined function Sum"},
        {"sum(\"abc\")", "Argument to sum not an array, object, or number"},
        {"missing[0]", "Index of a null object"},
        {"for both in xs: 1", "For: Name both already exists"},
        {"for x in xs: 1 - x", "Cannot do 1 - 2"},
        {"weekOf(\"day\")", "Unable to evaluate 'week' of 'day'!"},
        {Repeated("(", 100'000), "Nested too deep"},
        {Repeated("!", 100'000), "Nested too deep"},
        {Repeated("2 ** ", 100'000), "Nested too deep"},
    };
    for (const auto &[text, message] : cases)
        EXPECT_EQ(FailureOf(text), message) << text.substr(0, 40);
    EXPECT_THROW(Run("sum(holes)"), Error);
    EXPECT_EQ(locals.Count(), 3u) << "a failed loop takes its variable along";

    std::string doubling = "t40";
    // Each level binds a variable to twice the text of the one before. From the 4 letters of t0,
    // t40 would reach 4 * 2^40, so a limit on work has to end the run, and defined, which forgives
    // missing names, must not hide that.
    for (int level = 40; level > 0; --level)
        doubling = Format("(for t{0} in (for once in 1: t{1} + t{1}): {2})", level, level - 1, doubling);
    globals.Set("t0", "text");
    EXPECT_EQ(FailureOf("defined(d[" + doubling + "])"), "Too much work");
}

TEST_F(ExpressionTest, WhatIsMissingIsNullUnlessStrict) {
    const std::pair<const char *, const char *> cases[] = {
        {"missing", "Variable missing not found"},
        {"::small", "Variable small not found"},
        {"d.c", "Property c not found"},
        {"d.b.c", "Reference to c on null object"},
        {"a.b", "Reference to b on non-object (5)"},
        {"xs[-1]", "Array index -1 out of range"},
        {"xs[0.5]", "Array index 0.5 not an integer"},
        {"d[1]", "Property name 1 not a string"},
        {"a[0]", "Index 0 of a non-array 5"},
        {"-true", "Cannot negate True"},
        {"sum()", "Wrong # arguments to sum: 0"},
        {"for x in true: x", "Argument to for not an array, object, or number"},
    };
    // Strict alone decides between null and an error here. An index into null, as in missing[0] in
    // the test above, is not forgiven this way.
    for (const auto &[text, message] : cases) {
        EXPECT_EQ(FailureOf(text), "gave null") << text;
        EXPECT_EQ(FailureOf(text, true), message) << text;
    }
}

TEST_F(ExpressionTest, TheEvaluatorLogsFailuresAndHasItsOwnTruth) {
    RecordedLog log;
    // The engine's own operators judge otherwise: there "" and "FALSE" count as false, and "0"
    // counts as true.
    for (const char *text : {R"("")", R"("FALSE")", "d", "-1"})
        EXPECT_TRUE(ExpressionEvaluator(text).evaluateBoolean(globals)) << text;
    for (const char *text : {R"("0")", "undefined", "0.0", "missing"})
        EXPECT_FALSE(ExpressionEvaluator(text).evaluateBoolean(globals)) << text;
    EXPECT_THAT(log.Take(), testing::IsEmpty());

    EXPECT_FALSE(ExpressionEvaluator("1 +").evaluateBoolean(nullptr));
    EXPECT_TRUE(ExpressionEvaluator("1 2").evaluate(nullptr).IsNull());
    // Two failing evaluators leave three lines, so one of them logs twice.
    EXPECT_THAT(log.Take(), testing::ElementsAre("Error during eval", "Error during eval", "Error during eval"));
}

TEST(PatternEvaluatorTest, RewritesTheTextToAnAnswer) {
    const Value data = Json::Parse(R"({"user": {"level": 12, "coins": 50, "name": "robin", "debt": -1},
        "levels": {"12": {"stars": 3}}, "items": [{"id": 5}], "scores": [4, 5, 6], "none": [],
        "echo": "[echo]", "loops": ["$1for each (loops, +, {value})$1"]})");
    const Value before = data.Clone();
    // Fails stands for an answer of false plus one log line, and No for false without one.
    enum Answer { No, Yes, Fails };
    // The index starts at 0, so the loop over scores gives 4 * 0 + 5 * 1 + 6 * 2 = 17. The inner
    // mark $12 must not be taken for the end mark $1. The values echo and loops contain the very
    // text that asks for them, so replacing would never end by itself and has to be cut off as a
    // failure. A missing name passes in a sum but fails when compared directly.
    const std::pair<const char *, Answer> cases[] = {
        {"user.level > 10 && user.coins >= 100", No},
        {"2 + 3 * 4 == 14 && (1 + 2) * 3 == 9", Yes},
        {"10 - 1 - 2 - 3 == 4", Yes},
        {"100000000000 * 100000000000 > 1", Yes},
        {"5 > 3 || 1 > 2 && 0 > 1", Yes},
        {R"(user.name < "Sam" && user.name != "Robin" && true == True)", Yes},
        {"user.name", Yes},
        {"user.debt || user.missing.deeper || user.level-1", No},
        {"missing + 1 <= 1", Yes},
        {"items.0.id == 5 && items.length == 1 && user.length == 4", Yes},
        {"levels.[user.level].stars == 3", Yes},
        {"$1for each (scores, +, {value * index})$1 == 17", Yes},
        {R"($1for each (levels, &&, {key == "12" && $12for each (scores, ||, {value > 5})$12})$1)", Yes},
        {"missing == 5", Fails},
        {"items.1.id", Fails},
        {"scores + 1", Fails},
        {"$1for each (none, +, {value})$1", Fails},
        {"$1for each (user.level, +, {value})$1", Fails},
        {"[echo]", Fails},
        {"$1for each (loops, +, {value})$1", Fails},
    };
    RecordedLog log;
    for (const auto &[text, answer] : cases) {
        EXPECT_EQ(pattern::DefaultEvaluator(text, data.AsDictionary()).evaluateBoolean(), answer == Yes) << text;
        EXPECT_EQ(log.Take().size(), answer == Fails ? 1u : 0u) << text;
    }
    EXPECT_TRUE(data == before);
}

}
