/*
 * Checks the MessagePack packer, both unpackers and the Unconverter against exact bytes, exact
 * error messages and a second MessagePack library. Many inputs are written as hex, so that headers
 * which the packer would not produce can be read too. Where the buffer reader and the stream
 * reader share a case, they must give the same value or the same failure. Containers are a common
 * theme: begin announces a size, each value counts against it, and end either insists on
 * completeness or deals with the rest.
 */
#include "Foundation/Text.h"
#include "GameServices/msgpack/Documents.h"
#include "GameServices/msgpack/Unconverter.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#define MSGPACK_NO_BOOST
#include <msgpack.hpp>

namespace gs::msgpack {
namespace {

using testing::StartsWith;

// The value alone decides the format, not its C++ type: an int16_t of 128 becomes cc80, an
// unsigned byte. Each case sits at a limit between two formats. Text of 32 bytes goes straight to
// the form with a 16-bit length (da0020), and an invalid byte in text becomes U+FFFD, so "a\xff"
// takes 1 + 3 = 4 bytes.
TEST(Packer, WritesTheShortestForm) {
    const std::pair<Value, std::string> cases[]{{int8_t(-32), "e0"},
                                                {int8_t(-33), "d0df"},
                                                {uint8_t(127), "7f"},
                                                {int16_t(128), "cc80"},
                                                {-129, "d1ff7f"},
                                                {uint16_t(65535), "cdffff"},
                                                {65536, "ce00010000"},
                                                {int64_t(4294967295), "ceffffffff"},
                                                {int64_t(4294967296), "cf0000000100000000"},
                                                {int64_t(-2147483649), "d3ffffffff7fffffff"},
                                                {1.0f, "ca3f800000"},
                                                {std::string(31, 'x'), "bf78"},
                                                {std::string(32, 'x'), "da002078"},
                                                {std::string(65536, 'x'), "db0001000078"},
                                                {"a\xff", "a461efbfbd"}};
    // Only the start is compared, which holds the header and for long texts the first character.
    for (const auto &[value, start] : cases)
        EXPECT_THAT(ToHex(Packed(value)), StartsWith(start));
}

TEST(Packer, ChecksItsContainers) {
    MessagePackBufferPacker packer;
    // A map of 2 entries expects 4 values, keys included. One is written, so the message below
    // reports 3.
    packer.writeMapBegin(2).write("k");
    EXPECT_EQ(FailureOf<MessagePackException>([&] { packer.writeMapEnd(); }),
              "writeMapEnd(check=true) is called but the map is not end: 3");
    EXPECT_EQ(FailureOf<MessagePackException>([&] { packer.writeArrayEnd(); }),
              "writeArrayEnd() is called but writeArrayBegin() is not called");
    // Without the check the end fills the gap with nil, here three times c0 after the key.
    packer.writeMapEnd(false);
    EXPECT_EQ(ToHex(packer.toByteArray()), "82a16bc0c0c0");

    packer.clear();
    // Containers may be nested 127 deep and the next one is refused. Each array of one item has a
    // header of a single byte, hence the size of 127.
    for (int depth = 0; depth < 127; ++depth)
        packer.writeArrayBegin(1);
    EXPECT_EQ(packer.getBufferSize(), 127u);
    EXPECT_THROW(packer.writeArrayBegin(1), MessagePackException);
}

// The expected text is either the JSON of the value read or the message of the error. Integers of
// 32 bits are reinterpreted between signed and unsigned: ce80000000 is negative for readInt, and
// ff, which is -1, is 4294967295 for readUInt. Narrower types check the range instead. A size
// equal to the limit is already refused, so 4194303 is the largest array.
TEST(Unpacker, ReadsOrRefusesEachForm) {
    using Read = std::function<Value(Unpacker &)>;
    // Wraps a member function that reads one typed value, so that the table can hold readers with
    // different return types.
    const auto as = [](auto read) -> Read { return [=](Unpacker &from) { return Value((from.*read)()); }; };
    const Read tree = [](Unpacker &from) { return from.readValue(); };
    const std::tuple<std::string, Read, std::string> cases[]{
        {"ccff", as(&Unpacker::readInt), "255"},
        {"ce80000000", as(&Unpacker::readInt), "-2147483648"},
        {"ce80000000", as(&Unpacker::readLong), "2147483648"},
        {"ff", as(&Unpacker::readUInt), "4294967295"},
        {"cd0100", as(&Unpacker::readByte), "256 out of range for sbyte"},
        {"ff", as(&Unpacker::readUShort), "4294967295 out of range for ushort"},
        {"d903616263", as(&Unpacker::readString), "\"abc\""},
        {"c600000000", as(&Unpacker::readString), "\"\""},
        {"a1ff", as(&Unpacker::readString), "The text is not valid UTF-8"},
        {"01", as(&Unpacker::readString), "Expected string but got int value"},
        {"a0", as(&Unpacker::readInt), "Expected int but got byte[] or string value"},
        {"cd0001", as(&Unpacker::readMapBegin), "Expected map but got ushort value"},
        {"01", as(&Unpacker::readBoolean), "Expected Boolean but got not bool value"},
        {"cb48078287f49c4a1d", as(&Unpacker::readFloat), "Double outside range of float"},
        {"cd01", as(&Unpacker::readInt), "The stream ended too early"},
        {"c7", as(&Unpacker::readInt), "Invalid sbyte: 199"},
        {"c1", tree, "Invalid sbyte: 193"},
        {"dd003fffff", as(&Unpacker::readArrayBegin), "4194303"},
        {"dd00400000", as(&Unpacker::readArrayBegin), "Size of array (4194304) over limit at 4194304"},
        {"dbffffffff", tree, "Size of raw (-1) over limit at 134217728"},
        {"cfffffffffffffffff", tree, "unsigned long value too big for long: 18446744073709551615"},
        {"82a1619201c0a16280", tree, R"({"a":[1,null],"b":{}})"}};
    for (const auto &[hex, read, expected] : cases) {
        const Bytes bytes = FromHex(hex);
        ViewStream stream(bytes);
        for (const auto &unpacker : std::initializer_list<std::shared_ptr<Unpacker>>{
                 std::make_shared<MessagePackBufferUnpacker>(bytes), std::make_shared<MessagePackUnpacker>(stream)}) {
            // A read that succeeds where a failure is expected still fails here, since its JSON
            // differs from the message.
            try {
                EXPECT_EQ(Json::Stringify(read(*unpacker)), expected) << hex;
            } catch (const Error &error) {
                EXPECT_EQ(error.Message(), expected) << hex;
            }
        }
    }
}

TEST(Unpacker, KeepsARefusedValueAndCountsItsContainers) {
    // After two bytes that the offset leaves out come [2147483648, "hi", [{"a": null}]], then [1,
    // null], then 7.
    const Bytes bytes = FromHex("ffff"
                                "93d30000000080000000a26869"
                                "9181a161c0"
                                "9201c0"
                                "07");
    MessagePackBufferUnpacker unpacker(bytes, 2, bytes.size() - 2);
    EXPECT_EQ(unpacker.readArrayBegin(), 3);
    // The number does not fit an int. The refusal must not consume it, so readLong can still get
    // it, and the same goes for the text below.
    EXPECT_THROW(unpacker.readInt(), MessagePackException);
    EXPECT_EQ(unpacker.readLong(), 2147483648);
    EXPECT_THROW(unpacker.readInt(), MessagePackException);
    EXPECT_EQ(ToHex(unpacker.readByteArray()), "6869");
    // The third item is unread, so the checked end throws. The unchecked one then skips that item,
    // nested containers included, to reach the next array.
    EXPECT_THROW(unpacker.readArrayEnd(true), MessagePackException);
    unpacker.readArrayEnd();

    unpacker.readArrayBegin();
    unpacker.skip();
    unpacker.readNil();
    // No item is left in this array, and trySkipNil reports that as true, while a real read fails.
    EXPECT_TRUE(unpacker.trySkipNil());
    EXPECT_EQ(FailureOf<MessagePackException>([&] { unpacker.readInt(); }),
              "Array is end but readArrayEnd() is not called");
    unpacker.readArrayEnd(true);
    EXPECT_EQ(unpacker.readInt(), 7);
    // The count starts at the offset, so the two leading bytes are not in it.
    EXPECT_EQ(unpacker.getReadByteCount(), int64_t(bytes.size() - 2));
}

// The text takes 303 bytes, a header of 3 and 300 characters, and arrives one byte at a time. The
// reader must keep the header and the part of the text that it already has when it runs out of
// input, or the next call would take a character for a header.
TEST(Unpacker, GoesOnWhenMoreHasArrived) {
    const Bytes whole = Packed(std::string(300, 'x'));
    MemoryStream stream;
    MessagePackUnpacker unpacker(stream);
    for (const uint8_t byte : whole) {
        ASSERT_THROW(unpacker.readString(), EndOfStreamError);
        stream.Write(Bytes{byte});
        // Writing moves the position past the new byte, so it is set back by one for the reader to
        // find it.
        stream.SetPosition(stream.Length() - 1);
    }
    EXPECT_EQ(unpacker.readString(), std::string(300, 'x'));
}

TEST(Unpacker, ReadsTheSameTreeFromMemoryAsFromAStream) {
    // Reads the tree as the only item of an array, so that the reader also has to count items, and with the lowest
    // limits.
    const auto outcome = [](Unpacker &&unpacker) {
        unpacker.setRawSizeLimit(0);
        unpacker.setArraySizeLimit(0);
        unpacker.setMapSizeLimit(0);
        Value tree;
        const std::string failure = FailureOf<Error>([&] {
            unpacker.readArrayBegin();
            tree = JSONValueTemplate::instance().read(unpacker, nullptr);
            unpacker.readArrayEnd(true);
        });
        // The byte count matters only for a tree that was read. After a failure the tree is still
        // null and both readers count as 0.
        return std::tuple(tree, failure, tree.IsNull() ? 0 : unpacker.getReadByteCount());
    };
    const auto repeated = [](int count, const char *hex) {
        return Join("", std::vector<std::string>(size_t(count), hex));
    };
    // Covers the number formats, nested and repeated keys, a key that is no text, invalid text,
    // unsupported or cut input, sizes of 16 and 32 at the lowered limits, and nesting. With the
    // outer array the last two cases are 127 and 128 arrays deep.
    const std::string cases[]{"96c0c2c37fe0ca3fc00000",
                              "94ccffcdffffceffffffffcfffffffffffffffff",
                              "95d080d18000d280000000d38000000000000000cb3ff8000000000000",
                              "de0002d90161c402c3a9a0dc000180",
                              "82a16101a16102",
                              "810101",
                              "91a1ff",
                              "91c1",
                              "91c700",
                              "92a261",
                              "91d920" + repeated(32, "61"),
                              "dc0010" + repeated(16, "01"),
                              "91de0010" + repeated(32, "a0"),
                              repeated(126, "91") + "01",
                              repeated(127, "91") + "01"};
    for (const std::string &hex : cases) {
        const Bytes bytes = FromHex("91" + hex);
        ViewStream stream(bytes);
        EXPECT_EQ(outcome(MessagePackBufferUnpacker(bytes)), outcome(MessagePackUnpacker(stream))) << hex;
    }
}

// If the reader reserved memory for the sizes that `bytes` announces, it would take gigabytes.
TEST(Unpacker, TakesNoMemoryOnPromise) {
    // Each array announces 0x3fffff = 4194303 items and the text 0x07ffffff = 134217727 bytes,
    // both one below the default limit. All headers are therefore accepted, and the failure comes
    // from the missing data.
    std::string nested;
    for (int depth = 0; depth < 127; ++depth)
        nested += "dd003fffff";
    const Bytes bytes = FromHex(nested + "db07ffffff");
    EXPECT_THROW(Unpacked(bytes), EndOfStreamError);
    EXPECT_THROW(MessagePackBufferUnpacker(bytes).readValue(), EndOfStreamError);
    // 100,000 nested arrays must end in an error at the nesting limit instead of a recursion that
    // deep.
    EXPECT_THROW(Unpacked(Bytes(100'000, 0x91)), MessagePackException);
}

// The Unconverter takes the same calls as a packer but builds a Value. There is no result until
// the outermost container is closed, and the unchecked end of an array fills it with null, as its
// third item shows.
TEST(Unconverter, BuildsWhatItIsGiven) {
    Unconverter builder;
    builder.writeMapBegin(1).write("k").writeArrayBegin(3).write(uint8_t(1)).write(Bytes{0xff}).writeArrayEnd(false);
    EXPECT_FALSE(builder.hasResult());
    // The key and its array already fill the map of one entry, so a further value has no place.
    EXPECT_THROW(builder.write(1), MessagePackException);
    builder.writeMapEnd();
    EXPECT_EQ(builder.getResult(), Value(Dictionary{{"k", List{uint8_t(1), "\uFFFD", nullptr}}}));
    // A Dictionary has text keys, so the number 1 as a key fails.
    EXPECT_THROW(builder.writeMapBegin(1).write(1).write(1).writeMapEnd(), CastError);
}

// Turns what the other library has parsed into a Value, so that it can be compared with the tree
// that was packed.
Value TreeOfJudge(const ::msgpack::object &object) {
    namespace type = ::msgpack::type;
    if (object.type == type::ARRAY) {
        const List list;
        for (const ::msgpack::object &item : std::span(object.via.array.ptr, object.via.array.size))
            list.Add(TreeOfJudge(item));
        return list;
    }
    if (object.type == type::MAP) {
        const Dictionary dictionary;
        for (const auto &[key, item] : std::span(object.via.map.ptr, object.via.map.size))
            dictionary.Add(key.as<std::string>(), TreeOfJudge(item));
        return dictionary;
    }
    // Whatever is none of the listed types is read as a signed 64-bit integer. That is enough for
    // RandomTree, whose integers stay within about 2^62 either way and whose fractions are
    // doubles.
    return object.type == type::NIL       ? Value()
           : object.type == type::BOOLEAN ? Value(object.as<bool>())
           : object.type == type::STR     ? Value(object.as<std::string>())
           : object.type == type::FLOAT64 ? Value(object.as<double>())
                                          : Value(object.as<int64_t>());
}

// Compares trees, not bytes: the other library uses the format str 8, and writes whole doubles as integers.
TEST(Packer, AgreesWithAnotherLibraryBothWays) {
    // Sorts the keys because the packed form may order them differently from the tree.
    const auto textOf = [](const Value &tree) { return Json::Stringify(Json::WithSortedKeys(tree)); };
    // Makes 3.0 and 3 the same text. A number always has a comma or a bracket after it, as
    // RandomTree puts a dictionary at the top, and its texts and keys contain no ".0" that could
    // be hit by mistake.
    const auto withoutWholeFractions = [](const std::string &text) {
        return Replace(Replace(Replace(text, ".0,", ","), ".0]", "]"), ".0}", "}");
    };
    // A fixed seed gives the same sequence of random numbers in each run, so a failure can be
    // repeated.
    std::mt19937 random(1);
    for (int round = 0; round < 300; ++round) {
        const Value tree = RandomTree(random);
        const Bytes ours = Packed(tree);
        const ::msgpack::object_handle judged = ::msgpack::unpack(ByteView(ours).Text().data(), ours.size());
        ASSERT_EQ(TreeOfJudge(*judged), tree);

        ::msgpack::sbuffer theirs;
        ::msgpack::pack(theirs, *judged);
        // Reading the other library's bytes covers forms that our packer does not write, such as
        // texts with an 8-bit length.
        const Value read = Unpacked(std::string_view(theirs.data(), theirs.size()));
        ASSERT_EQ(withoutWholeFractions(textOf(read)), withoutWholeFractions(textOf(tree)));
    }
}

}
}
