/*
 * Adds more characters than a buffer of three can hold and checks that the oldest drop out first,
 * also when it was cleared in between.
 */
#include "Game/Debug/CircularArrayBuffer.h"

#include <gtest/gtest.h>

namespace Tarrowby {

TEST(CircularArrayBufferTest, KeepsTheNewestEntriesInTheirOrder) {
    CircularArrayBuffer<char> buffer(3);
    std::string latest;
    const auto add = [&](std::string_view entries) {
        for (const char entry : entries)
            buffer.Add(entry);
        // Reads the buffer after each call, even if nothing was added, so that its order can be
        // compared as one text.
        const std::vector<char> kept = buffer.Latest();
        latest.assign(kept.begin(), kept.end());
    };
    add("");
    EXPECT_EQ(latest, "");
    add("abc");
    EXPECT_EQ(latest, "abc");
    EXPECT_FALSE(buffer.IsFull());
    add("d");
    EXPECT_EQ(latest, "bcd");
    EXPECT_TRUE(buffer.IsFull());
    add("ef");
    EXPECT_EQ(latest, "def");
    EXPECT_EQ(std::ranges::distance(buffer.FetchItems(1, 2)), 2);

    buffer.Clear();
    add("x");
    EXPECT_EQ(latest, "x");
}

}
