/*
 * Pins the text that Format and ToText give for places, widths, standard number formats and custom
 * patterns. A few types of its own show how Format treats types it doesn't know. Most number cases
 * go through Check, which runs a table of value, format and expected text for one type, so the
 * type of the table decides how a value is written.
 */
#include "Foundation/Format.h"

#include "Foundation/Time.h"

#include <gtest/gtest.h>

namespace {

using Foundation::ToText;

enum class Level { Info = 2, Warn = 3 };
// Format finds this overload through the namespace of its argument, so it must stand beside the
// enumeration. Bare has none and is written as its number.
std::string ToText(Level level) { return level == Level::Info ? "Info" : "Warn"; }
enum class Bare { One = 1 };

struct Point {
    int x;
};
std::string ToText(const Point &point) { return "(" + ToText(point.x) + ")"; }

template <typename T>
struct Case {
    T value;
    const char *format;
    const char *text;
};

template <typename T>
void Check(std::initializer_list<Case<T>> cases) {
    for (const Case<T> &each : cases)
        EXPECT_EQ(ToText(each.value, each.format), each.text) << each.format << " of " << each.value;
}

}

TEST(Format, FillsThePlaces) {
    EXPECT_EQ(Format("{0}-{1}-{0}", 1, "b"), "1-b-1");
    // A positive width pads on the left, a negative one on the right. A width smaller than the
    // text doesn't cut it.
    EXPECT_EQ(Format("[{0,6}][{0,-6}][{0,1}]", "info"), "[  info][info  ][info]");
    // Doubled braces stand for single ones, so the place itself is only the innermost pair.
    EXPECT_EQ(Format("{{{0:D2}}}", 7), "{07}");
    EXPECT_EQ(Format("{0,8:0.00}|", 3.14159), "    3.14|");
    EXPECT_EQ(Format("{0} {1} {2} {3}", true, 'c', std::string("s"), 1.5f), "True c s 1.5");
    EXPECT_EQ(Format("{0:yyyy-MM-dd'T'HH:mm:ss'Z'} {1,6}", DateTime(2024, 1, 2, 3, 4, 5), Level::Warn),
              "2024-01-02T03:04:05Z   Warn");
    // With the format D, an enumeration gives its number even if it has a text.
    EXPECT_EQ(Format("{0} {0:D} {1} {2}", Level::Info, Bare::One, Point{3}), "Info 2 1 (3)");
    EXPECT_EQ(Format("<{0}{1}{2}>", nullptr, std::optional<int>(), std::optional(4)), "<4>");
    EXPECT_EQ(Format("plain"), "plain");
}

TEST(Format, RefusesBrokenFormats) {
    // There is one argument, so {1} is out of range. Widths and precisions that are far too large
    // are refused as well.
    for (const char *format :
         {"{1}", "{", "}", "a}b", "{0", "{}", "{x}", "{-1}", "{0,x}", "{0,99999999}", "{0:Q}", "{0:D999}"})
        EXPECT_THROW(Format(format, 1), FormatError) << format;
    EXPECT_THROW(Format("{0}"), FormatError);
    EXPECT_THROW(Format("{0:D}", 1.5), FormatError);
}

TEST(Format, StandardNumbers) {
    // The digits asked for don't include the sign, so -7 gets three. Negative numbers in
    // hexadecimal show the bits of their own type: eight digits for an int, two for an int8_t.
    Check<int>({
        {-7, "D3", "-007"},
        {255, "X4", "00FF"},
        {-1, "x", "ffffffff"},
        {1234567, "n0", "1,234,567"},
        {-1234, "N2", "-1,234.00"},
        {5, "F1", "5.0"},
        {1234, "C", "$1,234.00"},
        {-5, "C0", "-$5"},
        {1234, "G2", "1.2E+03"},
    });
    // Rounding works on the shortest decimal digits: 2.675 is stored slightly below that, yet
    // gives 2.68. Halves go away from zero, as 0.125 shows, and a result of zero loses its minus.
    Check<double>({
        {2.675, "F2", "2.68"},
        {0.125, "F2", "0.13"},
        {-0.001, "F2", "0.00"},
        {999.96, "N1", "1,000.0"},
        {0.1234, "P1", "12.3%"},
        {12345.678, "E2", "1.23E+004"},
        {0.000012345, "G3", "1.23E-05"},
        {1.0 / 3, "G17", "0.33333333333333331"},
        {1.0 / 3, "R", "0.33333333333333331"},
        {1e20, "F0", "100000000000000000000"},
        {std::numeric_limits<double>::infinity(), "F2", "Infinity"},
    });
    // As a float, 1.005 is stored slightly too low as well, and still rounds up.
    Check<float>({{0.1f, "F3", "0.100"}, {1.005f, "0.00", "1.01"}});
    EXPECT_EQ(ToText(int8_t(-1), "X"), "FF");
}

TEST(Format, CustomNumbers) {
    // Each comma right before the point divides by 1000, so 1234567 becomes 1.2. Sections are for
    // positive, negative and zero; 0.2 rounds to 0 and so takes the third. Digits fill the places
    // from the right, and those left over go before the first place, which makes 12345 into
    // 1234-5. Rounding 9.996 carries into a new digit and raises the exponent to 1.
    Check<double>({
        {3.14159, "0.00", "3.14"},
        {0.5, "0.####", "0.5"},
        {2, "0.####", "2"},
        {0.25, "#.##", ".25"},
        {0, "#.##", ""},
        {12.5, "#.##", "12.5"},
        {42, "000000", "000042"},
        {1234567.891, "#,##0.0", "1,234,567.9"},
        {1234567, "0,,.0", "1.2"},
        {0.4567, "0.#%", "45.7%"},
        {-1.5, "$0.00", "-$1.50"},
        {-0.004, "0.00", "0.00"},
        {-3, "0;(0);none", "(3)"},
        {0, "0;(0);none", "none"},
        {0.2, "0;(0);none", "none"},
        {1234.5, "0.00E+00", "1.23E+03"},
        {9.996, "0.00E0", "1.00E1"},
        {7, "0 'of #' \\0", "7 of # 0"},
        {5551234, "000-0000", "555-1234"},
        {12345, "0-0", "1234-5"},
    });
}
