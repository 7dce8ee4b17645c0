/*
 * Checks that lookups in a loosely typed tree convert what they can and otherwise answer with
 * nothing.
 */
#include "Foundation/Lenient.h"

#include <gtest/gtest.h>

namespace {

TEST(Lenient, AnswersWhateverTheTreeHolds) {
    const Dictionary tree{{"count", "7"}, {"null", nullptr}, {"part", Dictionary()}, {"part.count", 8}};

    EXPECT_EQ(Lenient<int32_t>(tree, "count"), 7);
    for (const std::string_view key : {"missing", "null", "part"})
        EXPECT_EQ(Lenient<int32_t>(tree, key), std::nullopt) << key;
    EXPECT_EQ(Lenient<int32_t>(nullptr, "count"), std::nullopt);

    // The dot is part of the key: the 8 stands in the tree itself, not in the empty dictionary
    // "part".
    EXPECT_EQ(ValueAt(tree, "part.count"), Value(8));
    EXPECT_EQ(ValueAt(tree, "missing"), Value());

    EXPECT_TRUE(DictionaryAt(tree, "part"));
    EXPECT_FALSE(DictionaryAt(tree, "count"));
    EXPECT_FALSE(DictionaryAt(DictionaryAt(tree, "missing"), "part"));
}

}
