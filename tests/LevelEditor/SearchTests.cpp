/*
 * Checks how a search text becomes a tree of words joined by & and |, and which text assets such a
 * search then finds. The first test turns the parsed tree back into text, so that the grouping can
 * be read in the expected strings. The second runs whole searches over six small files that the
 * fixture writes, and there the order of the calls matters.
 */
#include "LevelEditor/Files/PexlarSearchUtil.h"

#include "Foundation/Files.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

namespace {

using testing::ElementsAre;
using testing::Optional;
using Search = PexlarSearchUtil;

struct SearchTest : testing::Test {
    SearchTest() {
        Folders::SetRoot(root / "editor");
        for (const std::string name :
             {"1 bees dough", "2 bees egg", "3 bees milk", "5 egg", "7 milk mice", "9 mice dough"})
            WriteFile(root / "content/soup" / (name + ".json"), R"({ "type": "Norvex.TextAsset" })");
        ContentLoader::SetFolder(root / "content");
    }
    ~SearchTest() override { std::filesystem::remove_all(root); }

    static Search::Assets Find(std::string_view text) { return Search::FindAssets(text, {{"content"}}, "t:TextAsset"); }
    const std::filesystem::path root = testing::TempDir() + "Search";
};

// Returns a text such as "(a and b)".
std::string Tree(const Search::AbstractToken &token) {
    if (const auto *find = dynamic_cast<const Search::FindToken *>(&token))
        return find->searchStr;
    std::string text;
    // The cast to a reference throws for a token of any other type, so the test fails instead of
    // comparing an incomplete text.
    for (const auto &part : dynamic_cast<const Search::CompoundToken &>(token).tokens)
        text += (text.empty() ? "" : token.op() == Search::Operator::AND ? " and " : " or ") + Tree(*part);
    return "(" + text + ")";
}

}

TEST_F(SearchTest, WordsGroupFromTheLeft) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"(bees|egg)&milk|mice&dough", "((((bees or egg) and milk) or mice) and dough)"},
        {"a&(b|c)", "(a and (b or c))"},
        {"  a  &  b c ", "(a and b c)"},
        {"a&&b", "((a) and b)"},
        {"key=val|x", "(l:key=val$ or x)"},
        {"lv1", "lv1"},
        {"(a|b", "none"},
        {" &", "none"},
        {"", "none"},
    };
    for (const auto &[text, expected] : cases) {
        const auto token = Search::ParseSearchStr(text, "", {});
        EXPECT_EQ(token ? Tree(*token) : "none", expected) << text;
    }
    EXPECT_THAT(Search::ParseSearchStr("lv1-20|lv30", "", {})->ResultingSearchCombined(),
                Optional(ElementsAre("lv1-20", "lv30")));
}

TEST_F(SearchTest, FindsWhatTheWordsTogetherMean) {
    // Either side of the | leaves files 3, 7 and 9, and of these only 9 has dough.
    EXPECT_THAT(Find("(bees|egg)&milk|mice&dough"), Optional(ElementsAre("soup/9 mice dough")));
    // A line break separates two searches, and their results follow each other: files 3 and 7 for
    // milk, then 2 and 5 for egg.
    EXPECT_THAT(Find("milk\negg"),
                Optional(ElementsAre("soup/3 bees milk", "soup/7 milk mice", "soup/2 bees egg", "soup/5 egg")));
    // While a search is incomplete, the last valid one is used.
    EXPECT_THAT(Find("(milk&mice"), Optional(testing::SizeIs(4)));
    EXPECT_EQ(Find("eg"), std::nullopt);
    // The same text found four assets above. Now the last valid search is "eg", which found
    // nothing.
    EXPECT_EQ(Find("(milk&mice"), std::nullopt);
}

}
