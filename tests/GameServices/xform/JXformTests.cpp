/*
 * Computes the difference of two packed documents, applies it to the first and expects the second,
 * byte for byte. Expected transforms are written out as hex and as JSON, so a change of the wire
 * format shows at once. Short hand-made cases fix the encoding and the error texts, while a loop
 * over random trees checks that building, writing, reading and applying fit together, through byte
 * arrays and through streams. A transform that fails comes back as an empty result with a message,
 * not as an exception.
 */
#include "GameServices/xform/JXform.h"

#include "GameServices/msgpack/Documents.h"
#include "GameServices/xform/JXformPacker.h"
#include "GameServices/xform/JXformUnpacker.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace gs::xform {
namespace {

using Kelvane::CommonSdk::Fingerprint;

const std::string plainHeader = "4a58464d00010000";

TEST(JXform, SaysOnlyWhatChanged) {
    const Bytes before = Document("{a:1,list:[1,2,3],name:'tarrowby-island'}");
    const Bytes after = Document("{a:2,list:[1,2,3,4],name:'tarrowby-island',z:true}");
    const JXform xform(before, after);
    // The unchanged name is not mentioned anywhere. The list goes from three to four elements, so
    // its node says one more and adds just the 4.
    EXPECT_EQ(ToHex(*xform.toByteArray()), plainHeader + "01"
                                                         "206102"
                                                         "436c697374"
                                                         "81c104"
                                                         "a07ac3");
    EXPECT_EQ(JXform(*xform.toByteArray()).transform(before), after);
    EXPECT_EQ(xform.getString(), R"({"xfm":{"obj":1,"ops":[{"S":"a","val":2},)"
                                 R"({"R":"list","xfm":{"arr":1,"ops":[{"A":[4]}]}},{"S":"z","val":true}]}})");

    // Equal documents give no bytes at all, and applying such a transform hands its input back,
    // here one that is not its base.
    JXform same(before, before);
    EXPECT_TRUE(same.isEmpty() && !same.toByteArray());
    EXPECT_EQ(same.transform(after), after);
}

TEST(JXform, ReplacesWhatIsNoLongerThanItsChanges) {
    // The changes would be no shorter than {a:1} itself, so the header is followed by the packed
    // document. It needs nothing of the base, which is why an empty stream will do.
    const JXform whole(Document("{}"), Document("{a:1}"));
    EXPECT_EQ(ToHex(*whole.toByteArray()), "4a58464d0001000881a16101");
    MemoryStream noBase, transform(*whole.toByteArray()), output;
    EXPECT_EQ(JXform::transform(noBase, transform, output), std::nullopt);
    EXPECT_EQ(output.Content(), Document("{a:1}"));

    const Bytes before = Document("{k:[1,2,3],text:'stays as it is'}"),
                after = Document("{k:[4],text:'stays as it is'}");
    EXPECT_EQ(JXform(before, after).getString(), R"({"xfm":{"obj":0,"ops":[{"S":"k","val":[4]}]}})");
    // Without that choice [1,2,3] becomes [4] in two steps: cut off from index 1, which drops two
    // elements, then set element 0 from 1 to 4.
    EXPECT_EQ(JXform(before, after, {.unoptimized = true, .recordOriginalValues = true}).getString(false, true),
              R"({"version":0.1,"flags":"originals|unoptimized","xfm":{"obj":0,"ops":[{"R":"k","xfm":)"
              R"({"arr":-2,"ops":[{"T":1,"old":[2,3]},{"S":0,"val":4,"old":1}]}}]}})");
    EXPECT_EQ(JXform(Document("{k:1}"), Document("{}"), {.unoptimized = true}).getString(true), R"({
    "xfm": {
        "obj": -1,
        "ops": [
            {
                "D": "k"
            }
        ]
    }
})");
}

// A copy of the tree with some random changes.
Value Varied(const Value &tree, std::mt19937 &random, int depth = 0) {
    if (depth > 0 && random() % 8 == 0)
        return RandomTree(random, depth);
    if (tree.IsList()) {
        const List list;
        for (const Value &item : tree.AsList())
            list.Add(Varied(item, random, depth + 1));
        // One list in three gets a random length from 0 to 19 more than it has, so it is cut off
        // or lengthened.
        list.Resize(random() % 3 ? list.Count() : random() % (list.Count() + 20));
        return list;
    }
    if (!tree.IsDictionary())
        return tree;
    const Dictionary dictionary = random() % 3 ? Dictionary() : RandomTree(random).AsDictionary();
    for (const auto &[key, item] : tree.AsDictionary())
        if (random() % 8)
            dictionary.Set(key, Varied(item, random, depth + 1));
    return dictionary;
}

TEST(JXform, LeadsFromAnyTreeToAnyOther) {
    std::mt19937 random(2);
    for (int round = 0; round < 400; ++round) {
        const Value tree = RandomTree(random);
        // Every fifth round takes two unrelated trees. The lowest three bits of the round choose
        // two options and the constructor, and as 5 and 8 share no factor, each mix meets both
        // kinds of trees.
        const Bytes before = Packed(tree), after = Packed(round % 5 ? Varied(tree, random) : RandomTree(random));
        const JXform::Options options{bool(round & 1), bool(round & 2), true, true, true};
        ViewStream a(before), b(after);
        const JXform xform = round & 4 ? JXform(a, b, options) : JXform(before, after, options);
        ASSERT_EQ(xform.ErrorMessage(), "");
        ASSERT_EQ(xform.isEmpty(), before == after);
        if (xform.isEmpty())
            continue;

        const Bytes bytes = *xform.toByteArray();
        ViewStream base(before), transform(bytes);
        MemoryStream output;
        ASSERT_EQ(JXform::transform(base, transform, output), std::nullopt);
        ASSERT_EQ(output.Content(), after) << xform.getString();
        ASSERT_EQ(transform.Position(), bytes.size());
        ASSERT_EQ(xform.getHeader().baseFP, Fingerprint(before).ToLong());
        ASSERT_EQ(xform.getHeader().outputFP, Fingerprint(after).ToLong());
        // The transform's fingerprint leaves out the first 32 bytes, as it is itself stored in the
        // header.
        ASSERT_EQ(xform.getHeader().xformFP, Fingerprint(ByteView(bytes).subspan(32)).ToLong());
    }
}

TEST(JXform, SaysWhyItDoesNotFit) {
    // In the first two the missing k would come after a and before z, so the search ends in
    // different places: at the end of the object, or at a greater key.
    const std::tuple<const char *, const char *, const char *> cases[]{
        {"{a:1}", "ff806b", "Non-matching DELETE field /k"},
        {"{z:1}", "ff806b", "Non-matching DELETE field /k"},
        {"{k:'text'}", "00c06b", "Field /k, type RAW, illegal RECUR"},
        {"{k:1}", "00e06b", "Field /k illegal op: TRUNCATE"},
        {"{k:1}", "80", "Non-object JXform node: "},
        {"{k:[1]}", "00c06b00", "Non-array JXform node: /k"},
        {"{k:[1]}", "00c06b80a0", "Element /k/0, type INTEGER, illegal RECUR"},
        {"{k:[1]}", "00c06b80d0", "Element /k/0 illegal op: INSERT"},
        {"{k:[1]}", "00c06b809501", "Non-matching SET element /k/5"},
        {"{k:1}", "00a07a01", "Non-matching size adjustment: "},
        {"{k:1}", "00a06b", "The stream ended too early"}};
    for (const auto &[base, body, message] : cases) {
        JXform xform(FromHex(plainHeader + body));
        EXPECT_EQ(xform.transform(Document(base)), std::nullopt);
        EXPECT_EQ(xform.ErrorMessage(), message);
    }

    JXform foreign("JXFN");
    EXPECT_EQ(foreign.transform(Document("{}")), std::nullopt);
    EXPECT_EQ(foreign.ErrorMessage(), "Invalid transform attempt: JXFM magic number not found");
    EXPECT_EQ(JXform(Document("{}"), Packed(Dictionary{{"", 1}}), {.unoptimized = true}).ErrorMessage(),
              "key is blank");
    EXPECT_TRUE(JXform(Document("{}"), FromHex("82a16201a16101")).isError());

    std::string endless = plainHeader;
    // Every round opens an array within element 0 of the one before. Reading has to stop at a
    // depth limit, as recursion this deep could use up the stack.
    for (int depth = 0; depth < 100'000; ++depth)
        endless += "80a0";
    EXPECT_EQ(JXform(FromHex(endless)).getString(), "The nodes nest deeper than any document");
}

TEST(JXform, FoldsSmallNumbersIntoTheFirstByte) {
    // Small adjustments sit in the first byte: up to 63 for objects and up to 31 for arrays. 64
    // takes one more byte, 128 two and 32768 four, since the numbers are signed.
    const std::pair<JXformNodeHeader, const char *> nodes[]{
        {{true, 63}, "3f"},      {{true, 64}, "4040"},   {{true, -1}, "ff"},
        {{true, 128}, "500080"}, {{false, 31}, "9f"},    {{false, 32}, "c020"},
        {{false, -1}, "bf"},     {{false, -33}, "c0df"}, {{false, 32768}, "7000008000"}};
    JXformBufferPacker packer;
    for (const auto &[node, hex] : nodes) {
        packer.writeNodeHeader(node.isObject, node.sizeAdjustment);
        EXPECT_EQ(ToHex(packer.takeBytes()), hex);
        EXPECT_EQ(JXformUnpacker(FromHex(hex)).readNodeHeader(), node);
    }
    for (const auto &[index, hex] : {std::pair(12, "9c"), {13, "9d0d"}, {128, "9e0080"}}) {
        packer.writeArrayOpcode(true, JXformOpType::SET, index);
        EXPECT_EQ(ToHex(packer.takeBytes()), hex);
        EXPECT_EQ(JXformUnpacker(FromHex(hex)).readArrayOpcode().key, index);
    }
    // A key's length is stored less one in the first byte up to 29: 0x3c is 0x20 plus 28. From 30
    // on the full length follows.
    for (const auto &[length, hex] : {std::pair(29u, "3c6b"), {30u, "3d1e6b"}, {128u, "3e00806b"}}) {
        packer.writeObjectOpcode(false, JXformOpType::SET, std::string(length, 'k'));
        EXPECT_THAT(ToHex(packer.toByteArray()), testing::StartsWith(hex));
        EXPECT_EQ(JXformUnpacker(packer.takeBytes()).readObjectOpcode().key.size(), length);
    }
}

}
}
