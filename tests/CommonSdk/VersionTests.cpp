/*
 * Checks how semantic versions are read, ordered and printed, and how range shorthand comes down
 * to plain comparators, mostly through tables of input and expected text. Two helpers reduce
 * results to strings: one folds an argument error into its message, so that a row can expect a
 * version or a complaint, the other writes a range out. The tests keep no state between them, so a
 * row can be added or moved freely, except in the ordering test, where the position in the list is
 * the expectation.
 */
#include "CommonSdk/Utils/SemVer/Range.h"

#include "Foundation/Errors.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <utility>

namespace Kelvane::CommonSdk::SemVer {

namespace {

// Answers the cleaned version or, for an ArgumentError, its message. An exception of an unrelated
// type passes through and fails the test.
std::string CleanOrError(std::string_view text, bool loose) {
    try {
        return Version(text, loose).Clean();
    } catch (const ArgumentError &error) {
        return error.Message();
    }
}

// Writes a range out as comparators: "^1.2.3" as ">=1.2.3 <2.0.0". Intersecting the range with itself does that.
std::string Normalised(const char *range) { return Range(range).Intersect(Range(range)).ToString(); }

}

TEST(Version, ReadsStrictAndLooseTexts) {
    // A null column stands for the usual message with the text appended, so "01.02.03" read
    // strictly gives "Invalid version string: 01.02.03". The strict column can also hold a message
    // of its own, as for alpha.01, where only the pre-release part is at fault.
    struct Case {
        const char *text;
        const char *strict;
        const char *loose;
    };
    for (const auto &[text, strict, loose] : std::initializer_list<Case>{
             {"1.2.3", "1.2.3", "1.2.3"},
             {" v1.2.3 ", "1.2.3", "1.2.3"},
             {"=v1.2.3", nullptr, "1.2.3"},
             {"01.02.03", nullptr, "1.2.3"},
             {"1.2", nullptr, nullptr},
             {"V1.2.3", nullptr, nullptr},
             {"1.2.3beta", nullptr, "1.2.3-beta"},
             {"1.2.3-alpha.01", "Invalid pre-release version: alpha.01", "1.2.3-alpha.1"},
             {"1.2.3.4", nullptr, "1.2.3-.4"},
             {"1.2.3-a.b-c+5.x", "1.2.3-a.b-c+5.x", "1.2.3-a.b-c+5.x"},
             {"1.2.3+", nullptr, nullptr},
             {"1.2.3-", nullptr, "1.2.3--"},
             {"", nullptr, nullptr},
         }) {
        // The message repeats the text untrimmed, so the surrounding spaces belong to the
        // expectation too.
        const std::string invalid = "Invalid version string: " + std::string(text);
        EXPECT_EQ(CleanOrError(text, false), strict ? strict : invalid);
        EXPECT_EQ(CleanOrError(text, true), loose ? loose : invalid);
    }
    // ToString keeps the prefix that Clean drops.
    EXPECT_EQ(Version("v1.2.3").ToString(), "v1.2.3");
    // The text is well formed, but 99999999999 exceeds what 32 bits hold, so it ends in an
    // OverflowError instead of the message for invalid texts.
    EXPECT_THROW(Version("1.2.99999999999"), OverflowError);
}

TEST(Version, HaveAnOrder) {
    // Numeric parts compare as numbers, so beta.2 comes before beta.11. Build metadata counts
    // here, unlike in the SemVer standard, and weighs more than the pre-release: 1.0.0-rc+z is
    // above 1.0.0+a because z is above a, and below 1.0.0+z only because the builds are equal.
    const char *ascending[] = {
        "1.0.0-alpha", "1.0.0-alpha.1", "1.0.0-alpha.beta", "1.0.0-beta", "1.0.0-beta.2", "1.0.0-beta.11", "1.0.0-rc.1",
        "1.0.0",       "1.0.0+a",       "1.0.0-rc+z",       "1.0.0+z",    "1.0.1",        "1.2.0",         "10.0.0"};
    for (const char *left : ascending) {
        for (const char *right : ascending) {
            // All 196 pairs are tried, a version with itself included, where neither side may be
            // less. The search compares pointers, which works because both loop variables come
            // from this very array.
            EXPECT_EQ(Version(left) < Version(right),
                      std::ranges::find(ascending, left) < std::ranges::find(ascending, right))
                << left << " " << right;
        }
    }
    EXPECT_EQ(Version("v1.0.0"), Version("1.0.0"));
    EXPECT_TRUE(Version("1.9.0").IsCompatibleWith(Version("1.0.0-beta")));
}

TEST(Range, ComesDownToComparators) {
    // Missing parts are zero in a lower bound, while an upper bound moves on the last part given:
    // "1.2 - 2.3" ends at <2.4.0, but a full 2.3.4 stays as <=2.3.4. A caret moves the first part
    // that isn't zero, so ^0.2.3 ends at <0.3.0. What can't be met, such as >*, is written as
    // <0.0.0.
    for (const auto &[range, comparators] : std::initializer_list<std::pair<const char *, const char *>>{
             {"~1.2.3", ">=1.2.3 <1.3.0"},
             {"~1.2", ">=1.2.0 <1.3.0"},
             {"~1", ">=1.0.0 <2.0.0"},
             {"~0.2.3-beta", ">=0.2.3-beta <0.3.0"},
             {"^1.2.3", ">=1.2.3 <2.0.0"},
             {"^0.2.3", ">=0.2.3 <0.3.0"},
             {"^0.0.3", ">=0.0.3 <0.0.4"},
             {"^0.0", ">=0.0.0 <0.1.0"},
             {"^0", ">=0.0.0 <1.0.0"},
             {"^1.x", ">=1.0.0 <2.0.0"},
             {"1.2.3 - 2.3.4", ">=1.2.3 <=2.3.4"},
             {"1.2 - 2.3", ">=1.2.0 <2.4.0"},
             {"1.2.3 - 2", ">=1.2.3 <3.0.0"},
             {"1.2.3 - *", ">=1.2.3"},
             {"*", ">=0.0.0"},
             {"", ">=0.0.0"},
             {"1.*", ">=1.0.0 <2.0.0"},
             {"=1.2", ">=1.2.0 <1.3.0"},
             {"1.2.3", "=1.2.3"},
             {">1.2", ">=1.3.0"},
             {">1", ">=2.0.0"},
             {">*", "<0.0.0"},
             {"<=1.2", "<1.3.0"},
             {"<=*", ">=0.0.0"},
             {"<1.2", "<1.2.0"},
             {">=1.x", ">=1.0.0"},
             {" >= 1.0.0   < 1.5 ", ">=1.0.0 <1.5.0"},
         })
        EXPECT_EQ(Normalised(range), comparators) << range;
}

TEST(Range, AdmitsVersions) {
    struct Case {
        const char *range;
        const char *version;
        bool isSatisfied;
    };
    // A pre-release needs a comparator with a pre-release of the same three numbers: >=1.2.3-alpha
    // admits 1.2.3-beta but not 1.2.4-beta, and * admits none. A blank alternative after || admits
    // 0.1.0, and a text that is no version is just not satisfied, without an error.
    for (const auto &[range, version, isSatisfied] : std::initializer_list<Case>{
             {">=1.2.3-alpha <2.0.0", "1.2.3-beta", true},
             {">=1.2.3-alpha <2.0.0", "1.2.4-beta", false},
             {"*", "1.0.0-beta", false},
             {"1.2.7 || >=1.2.9 <2.0.0", "1.2.7", true},
             {"1.2.7 || >=1.2.9 <2.0.0", "1.2.8", false},
             {"1.2.7 || >=1.2.9 <2.0.0", "1.4.6", true},
             {">=1.0.0 ||", "0.1.0", true},
             {"1.2.3", "1.2.3+build", false},
             {"1.x", "junk", false},
         })
        EXPECT_EQ(Range(range).IsSatisfied(version), isSatisfied) << range << " " << version;

    const std::vector<std::string> versions{"0.9.0", "v1.2.3", "1.2.3", "junk", "1.0.0"};
    // Matches keep their order and their spelling, and the unreadable entry is passed over.
    EXPECT_THAT(Range("1.x").Satisfying(versions), testing::ElementsAre("v1.2.3", "1.2.3", "1.0.0"));
    // v1.2.3 and 1.2.3 are equal, so the earlier of the two is the answer.
    EXPECT_EQ(Range("1.x").MaxSatisfying(versions), "v1.2.3");
    EXPECT_EQ(Range("2.x").MaxSatisfying(versions), std::nullopt);
}

TEST(Range, Intersect) {
    struct Case {
        const char *left;
        const char *right;
        const char *both;
    };
    // The tighter bound wins on each side, and at the same version the exclusive one does: >=1.0.0
    // with >1.0.0 leaves >1.0.0. Bounds that meet in one version stay a pair and don't become
    // "=1.0.0". Alternatives are intersected one by one.
    for (const auto &[left, right, both] : std::initializer_list<Case>{
             {"1.x", ">=1.5.0", ">=1.5.0 <2.0.0"},
             {"=1.2.3", "1.x", "=1.2.3"},
             {"=1.2.3", "=1.2.4", "<0.0.0"},
             {"=2.0.0", "1.x", "<0.0.0"},
             {"<1.0.0", ">=2.0.0", "<0.0.0"},
             {">=1.0.0", ">1.0.0", ">1.0.0"},
             {">1.0.0", ">=1.0.0", ">1.0.0"},
             {"<=1.0.0", "<1.0.0", "<1.0.0"},
             {"<=1.0.0", ">=1.0.0", ">=1.0.0 <=1.0.0"},
             {"<=1.0.0", ">1.0.0", "<0.0.0"},
             {"1.x || 3.x", "<3.5.0", ">=1.0.0 <2.0.0 || >=3.0.0 <3.5.0"},
         })
        EXPECT_EQ(Range(left).Intersect(Range(right)).ToString(), both);
    // Neither order nor repetition matters to equality, since ^1 and 1 both come down to >=1.0.0
    // <2.0.0.
    EXPECT_EQ(Range("1.x || 2.x"), Range("^2 || ^1 || 1"));
    EXPECT_FALSE(Range("1.x") == Range("1.x || 2.x"));
}

TEST(Range, RejectsOtherTexts) {
    for (const auto &[range, message] : std::initializer_list<std::pair<const char *, const char *>>{
             {"!1.0", "Invalid range specification: \"!1.0\""},
             {"abc", "Invalid version string: \"abc\""},
             {"=>1.0.0", "Invalid comparator type: =>"},
             {"~abc", "Invalid version string: \"abc\""},
             {">=", "Invalid range specification: \">=\""},
         }) {
        try {
            // The constructor has to throw, so the line after it is reached only by a text that
            // was wrongly accepted.
            Range read(range);
            ADD_FAILURE() << range;
        } catch (const ArgumentError &error) {
            EXPECT_EQ(error.Message(), message);
        }
    }
    // A bare * is a valid range, but ~ and ^ have no number there to take a bound from. That is
    // another type of error, so these two don't fit the table above.
    EXPECT_THROW(Range("~*"), InvalidOperationError);
    EXPECT_THROW(Range("^x"), InvalidOperationError);
}

}
