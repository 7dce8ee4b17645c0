/*
 * Pins down how numbers turn into text and back, how they are rounded, and how they convert
 * between types. Reading comes in two forms: one answers with nothing when the text does not fit,
 * the other throws and tells overflow from bad form. Converting comes in two forms as well: one
 * rounds and throws when out of range, the other takes any value.
 */
#include "Foundation/Numbers.h"

#include <gtest/gtest.h>

namespace {

constexpr double infinity = std::numeric_limits<double>::infinity();
constexpr double notANumber = std::numeric_limits<double>::quiet_NaN();

}

TEST(Numbers, WritesTheShortestDigitsThatReadBack) {
    // The exponent starts at 1e15 and below 0.0001, so 1e14 is still written out.
    // 12345678901234568 is larger than 1e15 but stays plain, since all its 17 digits are
    // significant. Negative zero loses its sign.
    const std::pair<double, const char *> cases[]{
        {0.1, "0.1"},
        {0.1 + 0.2, "0.30000000000000004"},
        {100000000000000, "100000000000000"},
        {1e15, "1E+15"},
        {0.0001, "0.0001"},
        {0.00001, "1E-05"},
        {123456789012345678, "1.2345678901234568E+17"},
        {12345678901234568, "12345678901234568"},
        {-1.5e300, "-1.5E+300"},
        {-0.0, "0"},
        {notANumber, "NaN"},
        {-infinity, "-Infinity"},
    };
    for (const auto &[value, text] : cases)
        EXPECT_EQ(ToText(value), text);
    // A float gets the shortest digits that identify it among floats; widened to double first, it
    // would read 0.10000000149011612.
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToText(16777216.0f), "16777216");
    EXPECT_EQ(ToText(1e7f), "1E+07");
    EXPECT_EQ(ToText(true), "True");
    EXPECT_EQ(ToText(std::numeric_limits<int64_t>::min()), "-9223372036854775808");
    EXPECT_EQ(ToText(uint8_t(7)), "7");
}

TEST(Numbers, ReadsWholeNumbers) {
    // 2147483648 is one more than int32_t holds and gives nothing, just like malformed text.
    // Blanks around the number are skipped, but not between sign and digits.
    const std::pair<const char *, std::optional<int32_t>> cases[]{
        {"42", 42},         {" \t-7\r\n", -7},
        {"+42", 42},        {"-2147483648", std::numeric_limits<int32_t>::min()},
        {"2147483648", {}}, {"99999999999999999999", {}},
        {"", {}},           {" ", {}},
        {"-", {}},          {"1.0", {}},
        {"1e3", {}},        {"1,000", {}},
        {"12x", {}},        {"0x10", {}},
        {"- 1", {}},
    };
    for (const auto &[text, value] : cases)
        EXPECT_EQ(TryParse<int32_t>(text), value) << text;
    // A minus sign alone does not rule out an unsigned type; the value decides, and -0 is 0.
    EXPECT_EQ(TryParse<uint32_t>("-0"), 0u);
    EXPECT_EQ(TryParse<uint32_t>("-1"), std::nullopt);
    EXPECT_EQ(TryParse<int64_t>("1,234", NumberStyle::Thousands), 1234);
    EXPECT_THROW(Parse<int16_t>("40000"), OverflowError);
    EXPECT_THROW(Parse<int16_t>("x"), FormatError);
}

TEST(Numbers, ReadsFractions) {
    // Commas are skipped without a look at the size of the groups, so "1,5" is 15, but one must
    // not come before the first digit. Too small a number becomes 0, too large a one gives
    // nothing, and a zero stays zero whatever its exponent.
    const std::pair<const char *, std::optional<double>> cases[]{
        {"1.5", 1.5},        {" -1,000.25 ", -1000.25},
        {"2e3", 2000},       {"1,5", 15},
        {".5", 0.5},         {"5.", 5},
        {"1E-2", 0.01},      {"-Infinity", -infinity},
        {"1e-400", 0},       {"0.000e999999999999", 0},
        {"1e999999999", {}}, {",5", {}},
        {".", {}},           {"1e", {}},
        {"1.5.2", {}},       {"", {}},
        {"inf", {}},         {"0x1p3", {}},
    };
    for (const auto &[text, value] : cases)
        EXPECT_EQ(TryParse<double>(text), value) << text;
    EXPECT_TRUE(std::isnan(Parse<float>("NaN")));
    // 1e40 fits a double but not a float. Parsing refuses it, whereas Checked<float> below turns
    // the same number into infinity.
    EXPECT_THROW(Parse<float>("1e40"), OverflowError);
}

TEST(Numbers, ReadsBools) {
    EXPECT_EQ(TryParse<bool>(" TRUE "), true);
    EXPECT_EQ(TryParse<bool>("false"), false);
    for (const char *text : {"1", "yes", ""})
        EXPECT_EQ(TryParse<bool>(text), std::nullopt) << text;
}

TEST(Numbers, RoundsHalves) {
    EXPECT_EQ(RoundHalfEven(2.5), 2);
    EXPECT_EQ(RoundHalfEven(3.5), 4);
    // 0.125 is exact in binary, so this is a true tie between 0.12 and 0.13.
    EXPECT_EQ(RoundHalfEven(0.125, 2), 0.12);
    EXPECT_EQ(RoundHalfAway(0.125, 2), 0.13);
    EXPECT_EQ(RoundHalfAway(-2.5), -3);
    // Scaling by 10^10 would overflow a double, yet the value must come back unchanged.
    EXPECT_EQ(RoundHalfEven(1e300, 10), 1e300);
}

TEST(Numbers, CheckedConversionsRoundAndRefuseWhatDoesNotFit) {
    EXPECT_EQ(Checked<int32_t>(2.5), 2);
    EXPECT_EQ(Checked<int32_t>(2147483647.4), 2147483647);
    EXPECT_EQ(Checked<uint32_t>(-0.5), 0u);
    EXPECT_EQ(Checked<uint32_t>(int64_t(1) << 31), 1u << 31);
    EXPECT_EQ(Checked<float>(1e40), std::numeric_limits<float>::infinity());
    // Rounding comes before the range check: this tie goes to the even 2147483648, which is one
    // too many, while 2147483647.4 above still fits. Likewise -0.5 becomes 0 and passes, but -0.6
    // becomes -1 and fails.
    EXPECT_THROW(Checked<int32_t>(2147483647.5), OverflowError);
    EXPECT_THROW(Checked<uint32_t>(-0.6), OverflowError);
    EXPECT_THROW(Checked<int64_t>(9223372036854775808.0), OverflowError);
    EXPECT_THROW(Checked<int32_t>(notANumber), OverflowError);
    EXPECT_THROW(Checked<uint32_t>(-1), OverflowError);
}

TEST(Numbers, WrappingConversionsAreDefinedForEveryValue) {
    // Integers keep their low bits: 0x180000001 is cut to 0x80000001, which is -2147483647.
    // Floating-point values lose their fraction and are then held at the nearest limit, with 0 for
    // NaN; a plain cast of those out of range would be undefined.
    EXPECT_EQ(Wrap<int32_t>(int64_t(0x1'8000'0001)), -2147483647);
    EXPECT_EQ(Wrap<int32_t>(-2.9), -2);
    EXPECT_EQ(Wrap<int32_t>(1e20), std::numeric_limits<int32_t>::max());
    EXPECT_EQ(Wrap<int64_t>(-infinity), std::numeric_limits<int64_t>::min());
    EXPECT_EQ(Wrap<uint8_t>(-3.0), 0);
    EXPECT_EQ(Wrap<int32_t>(notANumber), 0);
}
