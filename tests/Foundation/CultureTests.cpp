/*
 * Covers text handling that depends on language or region: sorting, searching, changing case and
 * writing prices. The comparison functions are checked both against a list written by hand and
 * against ICU's own collator, which serves as the reference. CultureLess builds on that order but
 * must also separate texts which the collation holds to be equal.
 */
#include "Foundation/Culture.h"

#include "Foundation/Errors.h"
#include "Foundation/Text.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <random>
#include <unicode/coll.h>

TEST(Culture, OrdersAsPeopleExpect) {
    // Case counts only when the letters tie: "ab", "aB" and "Ab" come before "abc", although byte
    // order would put "Ab" first. The é stands between b and f.
    const std::vector<std::string> ordered{"",   "_",   "-", "a_b", "a1", "ab", "aB",
                                           "Ab", "abc", "b", "B",   "é",  "f",  "Zebra"};
    std::vector<std::string> shuffled = ordered;
    // The fixed seed makes a failure repeatable.
    std::shuffle(shuffled.begin(), shuffled.end(), std::mt19937(1));
    std::sort(shuffled.begin(), shuffled.end(), CultureLess());
    EXPECT_EQ(shuffled, ordered);
    EXPECT_EQ(CompareCultureIgnoringCase("aB", "Ab"), 0);
    // Collation ignores the control character, so the two texts tie there. Exactly one direction
    // must still be less, or a sorted set would take them for one entry.
    EXPECT_TRUE(CultureLess()("a", "a\x01") != CultureLess()("a\x01", "a"));
}

// Texts of ASCII characters take a short cut, which must agree with the full comparison.
TEST(Culture, ShortCutAgreesWithTheFullOrder) {
    // Tertiary strength tells upper from lower case, secondary strength doesn't.
    for (const auto strength : {icu::Collator::TERTIARY, icu::Collator::SECONDARY}) {
        UErrorCode status = U_ZERO_ERROR;
        const std::unique_ptr<icu::Collator> full(icu::Collator::createInstance(icu::Locale::getUS(), status));
        full->setStrength(strength);
        const auto compare = strength == icu::Collator::TERTIARY ? CompareCulture : CompareCultureIgnoringCase;
        std::mt19937 random(7);
        // Each round uses few different characters, so that the two texts often begin alike.
        for (int round = 0; round < 100'000; ++round) {
            // The characters stay within ASCII: the sum is at most 124 + 2 = 126, and flipping the
            // bit 0x20 can't leave 0 to 127. For letters that flip swaps the case, as 'a' (97) and
            // 'A' (65).
            const int first = 1 + int(random() % 124);
            const auto make = [&] {
                std::string text(random() % 6, ' ');
                for (char &character : text)
                    character = char(random() % 2 ? first + int(random() % 3) : (first + int(random() % 3)) ^ 0x20);
                return text;
            };
            const std::string left = make();
            const std::string right = make();
            // The results must be the same -1, 0 or 1, not just agree in sign. ASSERT stops at the
            // first pair that differs, instead of reporting thousands.
            ASSERT_EQ(compare(left, right), full->compareUTF8(left, right, status)) << left << " | " << right;
        }
    }
}

TEST(Culture, ComparesAndFindsByAnyRule) {
    EXPECT_LT(Compare("a", "B", TextComparison::Culture), 0);
    // By code, 'a' (97) comes after 'B' (66).
    EXPECT_GT(Compare("a", "B", TextComparison::Ordinal), 0);
    EXPECT_EQ(Compare("a", "A", TextComparison::OrdinalIgnoringCase), 0);
    EXPECT_TRUE(Contains("Crème", "ÈM", TextComparison::CultureIgnoringCase));
    EXPECT_FALSE(Contains("Crème", "ÈM", TextComparison::Culture));
    EXPECT_TRUE(Contains("abc", "", TextComparison::Culture));
}

TEST(Culture, MapsCaseOfWordsAndLanguages) {
    // The letter after the apostrophe stays small, since it doesn't begin a word.
    EXPECT_EQ(ToTitleCase("the PLAYER's big day"), "The Player's Big Day");
    // The result can be longer than the input, as ß becomes SS.
    EXPECT_EQ(ToUpper("straße i", "de"), "STRASSE I");
    EXPECT_EQ(ToUpper("i", "tr"), "İ");
}

TEST(Culture, WritesPricesOfRegions) {
    EXPECT_EQ(CurrencyText(1234.5), "$1,234.50");
    EXPECT_EQ(CurrencyText(1234.5, "de-DE"), "1.234,50\u00A0€");
    // Yen have no decimals, and the half is rounded up here: to the even neighbour it would be
    // 1,234.
    EXPECT_EQ(CurrencyText(1234.5, "ja-JP"), "￥1,235");
    EXPECT_EQ(CurrencyCode(), "USD");
    // A language without a region has no currency.
    EXPECT_EQ(CurrencyCode("de"), "");
    EXPECT_EQ(CultureOfRegion("us"), "en-US");
    EXPECT_EQ(CultureOfRegion("JP"), "ja-JP");
    EXPECT_EQ(CultureOfRegion("null"), std::nullopt);
    EXPECT_EQ(RegionName("DE"), "Germany");
    EXPECT_TRUE(IsKnownCulture("en-US"));
    EXPECT_TRUE(IsKnownCulture("pt"));
    EXPECT_FALSE(IsKnownCulture("xx-YY"));
    EXPECT_FALSE(IsKnownCulture(""));
}
