/*
 * Compares the text helpers with literal UTF-8, UTF-16 and UTF-32 strings. Splitting keeps empty
 * parts unless asked not to, so an empty text still gives one empty part. Case mapping and
 * comparison reach past ASCII, and conversion puts U+FFFD where the input is malformed.
 */
#include "Foundation/Text.h"

#include "Foundation/Errors.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

TEST(Text, SplitsAndJoins) {
    EXPECT_THAT(Split("a,,b", ','), ElementsAre("a", "", "b"));
    EXPECT_THAT(Split("", ", "), ElementsAre(""));
    EXPECT_THAT(Split("x::y::", "::"), ElementsAre("x", "y", ""));
    EXPECT_THAT(SplitNonEmpty(",a,,b,", ","), ElementsAre("a", "b"));
    EXPECT_EQ(Join(", ", std::vector<std::string>{"a", "", "b"}), "a, , b");
    EXPECT_EQ(Join("/", {"a", "b"}), "a/b");
    EXPECT_EQ(
        Join("", std::views::iota(1, 3) | std::views::transform([](int n) { return std::string(20, char('a' + n)); })),
        std::string(20, 'b') + std::string(20, 'c'));
}

TEST(Text, TrimsAndReplaces) {
    EXPECT_EQ(Trim(" \t\u00A0a b\u2003\n"), "a b");
    EXPECT_EQ(Trim("  "), "");
    EXPECT_EQ(Trim("--a-b-", "-"), "a-b");
    EXPECT_EQ(TrimEnd("a/ ", "/ "), "a");
    // Matches are taken from the left and don't overlap: the first two letters become "b" and the
    // third stays, which gives "ba".
    EXPECT_EQ(Replace("aaa", "aa", "b"), "ba");
    EXPECT_THROW(Replace("a", "", "b"), ArgumentError);
}

TEST(Text, MapsAndIgnoresCase) {
    EXPECT_EQ(ToUpper("straße é i"), "STRAßE É I");
    EXPECT_EQ(ToLower("ÀB"), "àb");
    EXPECT_TRUE(EqualsIgnoringCase("Été", "éTÉ"));
    EXPECT_FALSE(EqualsIgnoringCase("ab", "abc"));
    EXPECT_TRUE(StartsWithIgnoringCase("Über uns", "ÜBER"));
    EXPECT_TRUE(EndsWithIgnoringCase("photo.PNG", ".png"));
    EXPECT_TRUE(ContainsIgnoringCase("Hello World", "LO wO"));
    EXPECT_GT(CompareIgnoringCase("b", "A"), 0);
    EXPECT_LT(CompareIgnoringCase("a", "AB"), 0);
    EXPECT_EQ(CompareIgnoringCase("aB", "Ab"), 0);
}

TEST(Text, ConvertsBetweenEncodingsAndReplacesWhatIsInvalid) {
    EXPECT_EQ(ToUtf16("aé€😀"), u"aé€😀");
    EXPECT_EQ(ToUtf8(u"aé€😀"), "aé€😀");
    EXPECT_EQ(ToUtf8(U"😀"), "😀");
    // One unit each for a, é and €, and a surrogate pair for the emoji: 3 + 2 = 5.
    EXPECT_EQ(Utf16Length("aé€😀"), 5u);
    const std::u16string loneSurrogates{u'a', char16_t(0xD83D), u'b', char16_t(0xDE00)};
    EXPECT_EQ(ToUtf8(loneSurrogates), "a\uFFFDb\uFFFD");
    // FF can't begin a sequence, and C3 begins one that the end of the text cuts off, so each
    // gives its own U+FFFD.
    EXPECT_EQ(ToUtf16("a\xFF\xC3"), u"a\uFFFD\uFFFD");
}
