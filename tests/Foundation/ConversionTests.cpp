/*
 * Pins which conversions between kinds of Value succeed, what they give and which error the others
 * throw. Outcome folds results and errors into one Value, so a single table can cover both. The
 * later tests look at boxed objects, optionals and enumerations, where the type itself decides
 * whether a conversion is allowed.
 */
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace {

// The numbers are chosen on purpose: Spring and Large are both 1, and 3 lies between the members
// of Season without naming one.
enum class Season { Spring = 1, Winter = 4 };
enum class Size { Small, Large };
DESCRIBED_ENUM(Season, "Tests.Season", {"Spring", Season::Spring}, {"Winter", Season::Winter})
DESCRIBED_ENUM(Size, "Tests.Size", {"Small", Size::Small}, {"Large", Size::Large})

// The converted value, or the kind of error as "cast", "format" or "overflow".
template <typename T>
Value Outcome(const Value &value) {
    // Each error comes back as a text, so a row expecting "cast" can't be told from a conversion
    // that gives that very text. No row converts to such a text.
    try {
        return Convert<T>(value);
    } catch (const CastError &) {
        return "cast";
    } catch (const FormatError &) {
        return "format";
    } catch (const OverflowError &) {
        return "overflow";
    }
}

TEST(Conversion, FollowsTheRulesForEveryPairOfKinds) {
    constexpr double infinity = std::numeric_limits<double>::infinity();
    // 2147483648 is one more than an int32_t holds but fits a uint32_t.
    const int64_t two31 = int64_t(1) << 31;
    struct Case {
        Value from;
        // A pointer to one instance of Outcome lets each row choose its own target type.
        Value (*convert)(const Value &);
        Value expected;
    };
    // Halves round to the even neighbour, so 2.5 gives 2 and 3.5 gives 4. The range is checked
    // after rounding: -0.5 becomes 0 and fits a uint32_t, -0.6 becomes -1 and doesn't, and
    // 2147483647.5 becomes 2147483648, too large for an int32_t. A double too large for a float
    // turns into infinity instead of failing. Commas between digits are read for a double but not
    // for an integer. Null converts to a null List, yet neither to a number nor to a text.
    const Case cases[] = {
        {int64_t(3), Outcome<int32_t>, int32_t(3)},
        {two31, Outcome<int32_t>, "overflow"},
        {two31, Outcome<uint32_t>, uint32_t(two31)},
        {-1, Outcome<uint32_t>, "overflow"},
        {2.5, Outcome<int32_t>, 2},
        {3.5f, Outcome<int32_t>, 4},
        {-2.5, Outcome<int64_t>, int64_t(-2)},
        {-0.5, Outcome<uint32_t>, uint32_t(0)},
        {-0.6, Outcome<uint32_t>, "overflow"},
        {2147483647.5, Outcome<int32_t>, "overflow"},
        {std::nan(""), Outcome<int64_t>, "overflow"},
        {infinity, Outcome<int64_t>, "overflow"},
        {1e40, Outcome<float>, float(infinity)},
        {1.5f, Outcome<double>, 1.5},
        {true, Outcome<double>, 1.0},
        {" +42 ", Outcome<int64_t>, int64_t(42)},
        {"42.0", Outcome<int64_t>, "format"},
        {"1,000", Outcome<int32_t>, "format"},
        {"", Outcome<int32_t>, "format"},
        {"2147483648", Outcome<int32_t>, "overflow"},
        {"1,000.25", Outcome<double>, 1000.25},
        {"2e3", Outcome<float>, 2000.0f},
        {",5", Outcome<double>, "format"},
        {" TRUE ", Outcome<bool>, true},
        {"1", Outcome<bool>, "format"},
        {0, Outcome<bool>, false},
        {0.1, Outcome<bool>, true},
        {std::nan(""), Outcome<bool>, true},
        {true, Outcome<std::string>, "True"},
        {int64_t(-7), Outcome<std::string>, "-7"},
        {0.5, Outcome<std::string>, "0.5"},
        {List{1}, Outcome<std::string>, "cast"},
        {List{1}, Outcome<Dictionary>, "cast"},
        {"text", Outcome<List>, "cast"},
        {nullptr, Outcome<int32_t>, "cast"},
        {nullptr, Outcome<std::string>, "cast"},
        {nullptr, Outcome<List>, nullptr},
    };
    for (size_t index = 0; index < std::size(cases); ++index)
        EXPECT_EQ(cases[index].convert(cases[index].from), cases[index].expected) << "case " << index;
}

TEST(Conversion, ObjectsConvertOnlyToWhatTheyAre) {
    auto text = std::make_shared<std::string>("shared");
    Value box = Value::Box(text);
    // Comparing the pointers shows that the very same object comes back, not an equal copy.
    EXPECT_EQ(Convert<std::shared_ptr<std::string>>(box), text);
    EXPECT_EQ(Convert<std::shared_ptr<std::string>>(nullptr), nullptr);
    EXPECT_THROW(Convert<std::shared_ptr<int>>(box), CastError);
    EXPECT_THROW(Convert<int>(box), CastError);
    // The box holds a std::string, but it was put in as a shared object, so it doesn't count as a
    // text value.
    EXPECT_EQ(TryConvert<std::string>(box), std::nullopt);
    EXPECT_EQ(Convert<std::optional<std::string>>(nullptr), std::nullopt);
    // Null becomes an empty optional; other values follow the rules of the inner type, so the text
    // "5" is parsed.
    EXPECT_EQ(Convert<std::optional<int>>("5"), 5);
    EXPECT_EQ(Convert<Value>(box), box);
}

TEST(Conversion, EnumerationMembersKeepTheirEnumeration) {
    Value winter = Season::Winter;
    EXPECT_EQ(Convert<Season>(winter), Season::Winter);
    EXPECT_EQ(Convert<int64_t>(winter), 4);
    EXPECT_EQ(Convert<std::string>(winter), "Winter");
    // No member has the number 3, so the number itself is written.
    EXPECT_EQ(Convert<std::string>(Season(3)), "3");
    EXPECT_TRUE(Convert<bool>(winter));
    EXPECT_THROW(Convert<Size>(winter), CastError);
    // Members convert to numbers and names, but neither a number nor a name converts back.
    EXPECT_THROW(Convert<Season>(4), CastError);
    EXPECT_THROW(Convert<Season>("Winter"), CastError);
    // Both hold the number 1, so equality must look at the enumeration too.
    EXPECT_NE(Value(Season(1)), Value(Size(1)));
}

}
