/*
 * Tests BinaryData in both directions: made from bytes, which it fingerprints and reads as
 * MessagePack, and made from a tree, which it writes as MessagePack. Broken input must end in an
 * error of a known type.
 */
#include "GameServices/data/BinaryData.h"

#include "Foundation/Json.h"
#include "GameServices/msgpack/MessagePackException.h"

#include <gtest/gtest.h>

namespace {

using gs::data::BinaryData;

std::shared_ptr<const Bytes> BytesOf(std::string_view hex) { return std::make_shared<const Bytes>(FromHex(hex)); }

TEST(BinaryData, IsKnownByItsFingerprint) {
    const BinaryData text(BytesOf("616263"));
    EXPECT_EQ(text.Fingerprint(), 0x616263);
    EXPECT_EQ(text.Base64URLSafe(), "Y2JhAAAAAAA=");
    const BinaryData none(std::shared_ptr<const Bytes>{});
    // A null pointer is allowed: it gives a text of the same length as real data, and no tree.
    EXPECT_EQ(none.Base64URLSafe(), "AAAAAAAAAAA=");
    EXPECT_FALSE(none.Obj());
}

TEST(BinaryData, HoldsATree) {
    const Dictionary tree{{"n", List{nullptr, true, false, 0.5, 1.5f}},
                          {"b", "text"},
                          {"a", List{127, 128, 40000, 70000, int64_t(1) << 40, uint64_t(1) << 63, -32, -33, -200,
                                     -40000, -(int64_t(1) << 40)}}};
    const BinaryData data(tree);
    // Each integer takes the shortest form that holds it: 127 fits into the single byte 7f, 128
    // needs cc80, and -33 is the first negative number to need a second byte. The float 1.5f keeps
    // its 32 bits, while 0.5 is written as a double.
    EXPECT_EQ(ToHex(*data.Data()),
              "83" // sorted by key
              "a161"
              "9b"
              "7f"
              "cc80"
              "cd9c40"
              "ce00011170" // "a": 127, 128, 40000, 70000
              "cf0000010000000000"
              "cf8000000000000000" //
              "e0"
              "d0df"
              "d1ff38"
              "d2ffff63c0"
              "d3ffffff0000000000"
              "a162"
              "a474657874"
              "a16e"
              "95"
              "c0"
              "c3"
              "c2"
              "cb3fe0000000000000"
              "ca3fc00000");
    // The text depends on the order of the keys, and the written tree is sorted, so the original
    // must be sorted too.
    EXPECT_EQ(Json::Stringify(data.Obj()), Json::Stringify(Json::WithSortedKeys(tree)));
    // The type follows the written form: 70000 went in as an int, but comes back from unsigned 32
    // bits as int64_t.
    EXPECT_TRUE(data.Obj()["a"].AsList()[0].Is<int32_t>() && data.Obj()["a"].AsList()[3].Is<int64_t>());

    // 70000 is above 65535, so the text and the list need 32-bit lengths. 40 is above 31, the
    // limit of the shortest string form.
    const Dictionary large{{"text", std::string(70000, 'x')}, {"short", std::string(40, 'y')}};
    const List list;
    list.Resize(70000);
    large.Set("list", list);
    EXPECT_EQ(Value(BinaryData(large).Obj()), Value(large));
}

TEST(BinaryData, RefusesOtherBytes) {
    EXPECT_FALSE(BinaryData(BytesOf("c0")).Obj());
    EXPECT_THROW(BinaryData(BytesOf("01")).Obj(), CastError);
    std::string endless;
    // Each 91 opens a list of one element, so this nests 100,000 levels and must fail with an
    // Error instead of exhausting the stack.
    for (int level = 0; level < 100'000; ++level)
        endless += "91";
    for (const std::string_view hex :
         std::initializer_list<std::string_view>{"", "c1", "81", "81a1", "81a161", "dbffffffff", "ddffffffff", endless})
        EXPECT_THROW(BinaryData(BytesOf(hex)).Obj(), Error) << hex.substr(0, 20);
    EXPECT_THROW(BinaryData(BytesOf("82a16101a16102")).Obj(), DuplicateKeyError);
    EXPECT_THROW(BinaryData(Dictionary{{"a", Value::Box(std::make_shared<int>(1))}}),
                 gs::msgpack::MessagePackException);
}

}
