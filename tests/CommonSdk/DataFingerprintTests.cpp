/*
 * Checks that text pushed in two halves gives the same fingerprint as text taken at once, and that
 * Reset brings it back to 0.
 */
#include "CommonSdk/Data/Fingerprint.h"

#include <gtest/gtest.h>

namespace Kelvane::CommonSdk {
namespace {

TEST(Fingerprint, IsTheRemainderOfTheBytes) {
    // Short text is one big-endian number, so abc gives 0x616263, and leading zero bytes add
    // nothing.
    const std::pair<std::string_view, int64_t> cases[] = {
        {"", 0},
        {"abc", 0x616263},
        {{"\0\0abc", 5}, 0x616263},
        {"abcdefgh", 0xB14386674FA0A},
        {"abcdefghijklmnopqrstuvwxyz", 0xCB7542A151B08},
    };
    for (const auto &[text, expected] : cases) {
        Fingerprint inPieces;
        inPieces.PushBytes(text.substr(0, text.size() / 2));
        inPieces.PushBytes(text.substr(text.size() / 2));
        EXPECT_EQ(Fingerprint(text).ToLong(), expected) << text;
        EXPECT_EQ(inPieces.ToLong(), expected) << text;
        inPieces.Reset();
        EXPECT_EQ(inPieces.ToLong(), 0);
    }
}

}
}
