/*
 * Checks small helpers that stand on their own, from name styles, digests and abbreviation to lazy
 * values, back-off intervals, collections and library versions. Many tests are tables of input and
 * expected output. The Lazy and ReentranceProtect tests start real threads, and the build info
 * test hands its state from one object to the next through a file in a temporary folder.
 */
#include "CommonSdk/Utils/BackOff.h"
#include "CommonSdk/Utils/BuildInfo.h"
#include "CommonSdk/Utils/CollectionsExtensions.h"
#include "CommonSdk/Utils/Lazy.h"
#include "CommonSdk/Utils/ReentranceProtect.h"
#include "CommonSdk/Utils/StringCase.h"
#include "CommonSdk/Utils/StringUtils.h"
#include "CommonSdk/Utils/ThreadLocal.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"

#include <gmock/gmock.h>

#include <thread>

namespace Kelvane::CommonSdk {

using testing::ElementsAre;

TEST(StringCase, BreaksWords) {
    // In these cases a capital starts a word once a small letter has come before it: XMLReader
    // stays whole, while myXMLReader is cut at each capital after my. Digits form words of their
    // own, and a leading underscore stays, unlike spaces and hyphens at the ends.
    for (const auto &[text, words] : std::initializer_list<std::pair<const char *, const char *>>{
             {"fooBar", "foo|Bar"},
             {"foo_bar baz", "foo|bar|baz"},
             {"abc123def", "abc|123|def"},
             {"XMLReader", "XMLReader"},
             {"myXMLReader", "my|X|M|L|Reader"},
             {"fooBAR", "foo|B|A|R"},
             {"_foo", "_foo"},
             {" foo-- ", "foo"},
             {"größeÄndern", "größe|Ändern"},
             {"  ", ""},
         })
        EXPECT_EQ(Join("|", WordBreaks(text)), words);
}

TEST(StringCase, ConvertsAndDetects) {
    using enum StringCase;
    for (const auto &[stringCase, text] : std::initializer_list<std::pair<StringCase, const char *>>{
             {LowerSnakeCase, "max_level"},
             {UpperSnakeCase, "MAX_LEVEL"},
             {LowerCamelCase, "maxLevel"},
             {UpperCamelCase, "MaxLevel"},
             {CamelSnakeCase, "Max_Level"},
         }) {
        EXPECT_EQ(ToCase("maxLevel", stringCase), text);
        EXPECT_EQ(ToCase(text, LowerSnakeCase), "max_level");
        EXPECT_EQ(StringCaseOf(text), stringCase);
    }
    EXPECT_EQ(ToCase("XMLReader", LowerSnakeCase), "xmlreader");
    EXPECT_EQ(ToCase("someID", LowerSnakeCase), "some_i_d");
    EXPECT_EQ(StringCaseOf("Max"), UpperCamelCase);
    // A single word all in small or all in capital letters fits more than one style, so none is
    // reported.
    for (const char *text : {"", "max", "MAX", "level2", "max level", "Max_level", "_"})
        EXPECT_EQ(StringCaseOf(text), std::nullopt) << text;
}

TEST(StringUtils, Digests) {
    EXPECT_EQ(StringUtils::MD5("abc"), "900150983cd24fb0d6963f7d28e17f72");
    // The message comes first and the key second. This digest is in capitals, the MD5 text above
    // in small letters.
    EXPECT_EQ(StringUtils::HmacSha256("what do ya want for nothing?", "Jefe"),
              "5BDCC146BF60754E6A042426089575C75A003F089D2739839DEC58B964EC3843");
}

TEST(StringUtils, Abbreviates) {
    struct Case {
        int offset;
        int maxWidth;
        const char *result;
    };
    // The dots count towards maxWidth. Offset 4 still shows the start, offset 5 gives 3 dots, 4
    // letters and 3 dots, and offset 99 is moved back so that the last 7 letters fill the width.
    for (const auto &[offset, maxWidth, result] : std::initializer_list<Case>{
             {0, 15, "abcdefghijklmno"},
             {0, 10, "abcdefg..."},
             {4, 10, "abcdefg..."},
             {5, 10, "...fghi..."},
             {8, 10, "...ijklmno"},
             {99, 10, "...ijklmno"},
         })
        EXPECT_EQ(StringUtils::Abbreviate("abcdefghijklmno", offset, maxWidth), result);
    // Width 3 has room for the dots alone, and width 6 for dots on both sides with no letter
    // between.
    EXPECT_THROW(StringUtils::Abbreviate("abcdefghijklmno", 0, 3), OutOfRangeError);
    EXPECT_THROW(StringUtils::Abbreviate("abcdefghijklmno", 5, 6), OutOfRangeError);
}

TEST(Lazy, MakesItsValueOnceAndTriesAgainAfterAFailure) {
    std::atomic<int> calls = 0;
    const Lazy<int> value([&] {
        if (++calls == 1)
            throw FormatError("first");
        // Gives the other threads a chance to arrive while the value is still being made.
        std::this_thread::yield();
        return 5;
    });
    EXPECT_THROW(value.Value(), FormatError);
    EXPECT_FALSE(value.IsValueCreated());
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] { EXPECT_EQ(value.Value(), 5); });
    for (std::thread &thread : threads)
        thread.join();
    // One failed call and one successful one: the failure was not kept, and the four threads
    // shared a single run.
    EXPECT_EQ(calls, 2);
    EXPECT_THROW(Lazy<int>(nullptr), ArgumentMissingError);
}

TEST(ReentranceProtect, KeepsAThreadFromEnteringTwice) {
    ReentranceProtect protect;
    const auto enter = [&] { return protect.Execute([] { return 1; }, 2); };
    const auto nested = protect.Execute(
        [&] {
            int elsewhere = 0;
            // Joined inside the section, so the other thread enters while this one is still in it.
            // It gets 1 from the function, whereas the second entry of this thread gets the
            // fallback 2.
            std::thread([&] { elsewhere = enter(); }).join();
            return std::pair(enter(), elsewhere);
        },
        [] { return std::pair(0, 0); });
    EXPECT_EQ(nested, std::pair(2, 1));
    EXPECT_THROW(protect.Execute([] { throw FormatError(""); }), FormatError);
    // An error leaves the section too.
    EXPECT_FALSE(protect.InSection());
}

TEST(BackOff, GrowsUpToItsLimit) {
    ExponentialBackOff backOff;
    for (int round = 0; round < 2; ++round) {
        // Each lower bound is half the plain interval in the exact series below, and the upper one
        // is one and a half times that interval, cut at 300000: for 20000 the range is 10000 to
        // 30000. The second round shows that Reset goes back to the start.
        for (const int lower : {5000, 10000, 20000, 40000, 80000, 150000, 150000}) {
            const int interval = backOff.NextBackOff();
            EXPECT_GE(interval, lower);
            EXPECT_LT(interval, std::min(3 * lower, 300000));
        }
        backOff.Reset();
    }

    ExponentialBackOff exact(10000, 300000, 0, 2);
    for (const int interval : {10000, 20000, 40000, 80000, 160000, 300000, 300000})
        EXPECT_EQ(exact.NextBackOff(), interval);
    // A first interval above the limit ends in an error instead of being cut to 1000.
    EXPECT_THROW(ExponentialBackOff(1000000, 1000, 0.1f).NextBackOff(), OutOfRangeError);
}

TEST(ThreadLocal, FallsBackToItsDefault) {
    const auto first = std::make_shared<int>(1), second = std::make_shared<int>(2);
    ThreadLocal<std::shared_ptr<int>> slot(first);
    EXPECT_EQ(slot.Get(), first);
    slot.Set(second);
    EXPECT_EQ(slot.Get(), second);
    // Null clears the slot, so the default comes back.
    slot.Set(nullptr);
    EXPECT_EQ(slot.Get(), first);
}

TEST(Collections, MergeAndHoldObjectsAsTexts) {
    using Lists = std::map<std::string, std::vector<int>>;
    Lists lists{{"a", {1}}, {"b", {2}}};
    // With the resolver the lists of a shared key are joined into 2, 3. Without one the new list
    // replaces the old.
    Merge(lists, {{"b", {3}}, {"c", {4}}}, ListMergeResolver<int>);
    EXPECT_EQ(lists, (Lists{{"a", {1}}, {"b", {2, 3}}, {"c", {4}}}));
    Merge(lists, {{"b", {5}}});
    EXPECT_THAT(lists["b"], ElementsAre(5));

    std::map<std::string, std::string> texts;
    // The object is held as its JSON text, and a missing key reads as an empty object.
    AddObject(texts, "queue", lists["c"]);
    EXPECT_EQ(texts["queue"], "[4]");
    EXPECT_THAT(GetObject<std::vector<int>>(texts, "queue"), ElementsAre(4));
    EXPECT_TRUE(GetObject<std::vector<int>>(texts, "missing").empty());
}

TEST(Partition, CutsIntoChunks) {
    const std::vector<int> items{1, 2, 3, 4, 5, 6, 7};
    EXPECT_THAT(Partition(items, 3), ElementsAre(ElementsAre(1, 2, 3), ElementsAre(4, 5, 6), ElementsAre(7)));
    // A size of 0 means no cutting, so the items form one chunk. Empty input gives no chunk at
    // all.
    EXPECT_THAT(Partition(items, 0), ElementsAre(items));
    EXPECT_TRUE(Partition(std::vector<int>(), 3).empty());
}

TEST(LibraryBuildInfo, IsKeptUntilTheAppChanges) {
    const std::filesystem::path folder = testing::TempDir() + "CommonSdkBuildInfo";
    const std::filesystem::path file = folder / ".library-versions.json";
    std::filesystem::remove_all(folder);
    // A new object is made for each call, so what carries over between calls is the file.
    const auto versionFor = [&](const char *appVersion) {
        return LibraryBuildInfo(appVersion, folder).ForAssembly("Kelvane.CommonSdk").version;
    };

    EXPECT_EQ(versionFor("1.0"), "1.74.0");
    const std::string text = ReadFile(file);
    EXPECT_EQ(Json::Stringify(Json::Parse(text).AsDictionary()["Libraries"].AsDictionary()["Kelvane.CommonSdk"]),
              R"({"Name":"Kelvane.CommonSdk","Version":"1.74.0","BuildTime":1782337132215,)"
              R"("Organization":null,"Dependencies":null,"OptionalDependencies":null})");

    // The changed version can only come from the file, which is used while the app version
    // matches. For 1.1 the data is made anew and written over the change.
    WriteFile(file, Replace(text, "1.74.0", "1.73.0"));
    EXPECT_EQ(versionFor("1.0"), "1.73.0");
    EXPECT_EQ(versionFor("1.1"), "1.74.0");
    EXPECT_EQ(ReadFile(file), Replace(text, "\"1.0\"", "\"1.1\""));

    // The last text has the matching app version, so it is its Libraries value that gets it
    // rejected. Broken files are replaced without an error.
    for (const char *broken : {"null", "{", R"({"AppVersion":"1.1","Libraries":7})"}) {
        WriteFile(file, broken);
        EXPECT_EQ(versionFor("1.1"), "1.74.0");
        EXPECT_NE(ReadFile(file), broken);
    }
    EXPECT_THROW(LibraryBuildInfo("1.0", "").ForAssembly("Kelvane.Unknown"), MissingKeyError);
    std::filesystem::remove_all(folder);
}

}
