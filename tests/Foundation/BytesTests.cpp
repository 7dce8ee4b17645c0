/*
 * Checks the conversions between bytes and text, digests, compression, UUIDs, byte streams and
 * character sets. Most tests pair a known result with the way back, and then feed in input that is
 * malformed in one particular respect. Malformed data is expected to end in a FormatError, while a
 * UUID that can't be parsed gives an empty optional. Limits are tested on both sides, so a shift
 * by one is noticed.
 */
#include "Foundation/Bytes.h"
#include "Foundation/Charset.h"

#include "Foundation/Errors.h"
#include "Foundation/Streams.h"

#include <gtest/gtest.h>

TEST(Bytes, HexReadsBothCasesAndNothingElse) {
    EXPECT_EQ(ToHex(Bytes{0x00, 0x9F, 0xFA}), "009ffa");
    EXPECT_EQ(ToHex(Bytes{0x00, 0x9F, 0xFA}, LetterCase::Upper), "009FFA");
    EXPECT_EQ(FromHex("009fFA"), (Bytes{0x00, 0x9F, 0xFA}));
    // The characters @ and ` come directly before A and a in ASCII, so they catch a range that
    // begins one too early. The others have an odd length, a wrong digit, a prefix or a space.
    for (const char *malformed : {"0", "0g", "0x", " 00", "@0", "`0"})
        EXPECT_THROW(FromHex(malformed), FormatError) << malformed;
}

TEST(Bytes, Base64) {
    struct Case {
        Bytes bytes;
        const char *text;
        const char *url;
        const char *bareUrl;
    };
    // The bytes are chosen to reach the two characters in which the alphabets differ. 0xFB is
    // 11111011: its first six bits are 62, a + or -, and the remaining 11 is filled up to 110000,
    // or 48, which is w.
    const Case cases[] = {
        {{}, "", "", ""},
        {{0xFB}, "+w==", "-w==", "-w"},
        {{0xFB, 0xFF}, "+/8=", "-_8=", "-_8"},
        {{0xFB, 0xFF, 0xBF}, "+/+/", "-_-_", "-_-_"},
        {{'f', 'o', 'o', 'b'}, "Zm9vYg==", "Zm9vYg==", "Zm9vYg"},
    };
    for (const Case &each : cases) {
        EXPECT_EQ(ToBase64(each.bytes), each.text);
        EXPECT_EQ(FromBase64(each.text), each.bytes);
        EXPECT_EQ(ToBase64Url(each.bytes), each.url);
        EXPECT_EQ(ToBase64Url(each.bytes, Padding::Omit), each.bareUrl);
        // The URL form is read with and without its padding, unlike the plain form, which insists
        // on it.
        EXPECT_EQ(FromBase64Url(each.url), each.bytes);
        EXPECT_EQ(FromBase64Url(each.bareUrl), each.bytes);
    }
    // In "Zm9vYh==" the h sets a bit that belongs to no byte, where the proper text has a g.
    // Refusing it leaves one valid text for the same bytes.
    for (const char *malformed : {"Zm9vYg", "Zm9vYg=", "Zm9vYh==", "Zm9v\n", "Zm9vY===", "====", "-_-_", "Zm=v", "Z"})
        EXPECT_THROW(FromBase64(malformed), FormatError) << malformed;
    // Padding may be left out but not halved, and a single character left over has six bits, too
    // few for a byte.
    for (const char *malformed : {"Zm9vYg=", "Zm9vY", "+/+/", "="})
        EXPECT_THROW(FromBase64Url(malformed), FormatError) << malformed;
}

TEST(Bytes, DigestsMatchThePublishedVectors) {
    EXPECT_EQ(ToHex(Md5("")), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(ToHex(Md5("message digest")), "f96b697d7cb7938d525a2f31aaf161d0");
    EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    // The message comes first and the key second.
    EXPECT_EQ(ToHex(HmacSha256("what do ya want for nothing?", "Jefe")),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    EXPECT_EQ(ToHex(HmacSha256("", Bytes())), "b613679a0814d9ec772f95d778c35fc5ff1697c493715653c6c712144292c5ad");

    Md5Stream pieces;
    // The second round shows that Finish leaves the stream ready for a new message.
    for (int round = 0; round < 2; round++) {
        pieces.Add("message ");
        pieces.Add("digest");
        EXPECT_EQ(pieces.Finish(), Md5("message digest"));
    }
}

TEST(Bytes, SignaturesAreEqualOnlyAsAWhole) {
    EXPECT_TRUE(EqualInConstantTime("secret", "secret"));
    EXPECT_FALSE(EqualInConstantTime("secret", "secreT"));
    EXPECT_FALSE(EqualInConstantTime("secret", "secre"));
}

TEST(Bytes, CompressedDataComesBack) {
    std::string text;
    // The largest square, 19999 * 19999 = 399960001, still fits an int. The text grows to well
    // over 100,000 characters.
    for (int i = 0; i < 20000; i++)
        text += std::to_string(i * i);
    for (const std::string &each : {std::string(), text}) {
        EXPECT_EQ(ByteView(GZipDecompress(GZipCompress(each))).Text(), each);
        EXPECT_EQ(ByteView(Inflate(Deflate(each))).Text(), each);
    }
    // A GZip file of two streams, made by another program.
    const Bytes members = FromHex("1f8b08000000000002034bcc4b01006d9bf50703000000"
                                  "1f8b08000000000002034b2a2e01004c5968e703000000");
    // The contents of both streams are joined; stopping after the first would lose the end.
    EXPECT_EQ(ByteView(GZipDecompress(members)).Text(), "andbst");
}

TEST(Bytes, BrokenAndOversizedCompressedDataIsRefused) {
    const Bytes whole = GZipCompress(std::string(100000, 'x'));
    // The limit is inclusive: exactly 100000 bytes pass, and one less is refused.
    EXPECT_EQ(GZipDecompress(whole, 100000).size(), 100000u);
    EXPECT_THROW(GZipDecompress(whole, 99999), FormatError);
    EXPECT_THROW(Inflate(Deflate(std::string(100000, 'x')), 99999), FormatError);

    Bytes wrongSum = whole;
    // A GZip stream ends with four bytes of checksum and four of length, so this changes the first
    // byte of the checksum.
    wrongSum[wrongSum.size() - 8] ^= 1;
    Bytes trailing = whole;
    trailing.push_back('x');
    // Lacks the last byte of the length, though the compressed data itself is complete.
    const Bytes cutOff(whole.begin(), whole.end() - 1);
    for (const Bytes &broken : {wrongSum, trailing, cutOff, Bytes(), Bytes{1, 2, 3}})
        EXPECT_THROW(GZipDecompress(broken), FormatError);
}

TEST(Bytes, Uuids) {
    const Uuid uuid = Uuid::TryParse("00112233-4455-6677-8899-AABBCCDDEEFF").value();
    EXPECT_EQ(uuid.bytes[15], 0xFF);
    EXPECT_EQ(ToText(uuid), "00112233-4455-6677-8899-aabbccddeeff");
    EXPECT_EQ(Uuid::TryParse("00112233445566778899aabbccddeeff"), uuid);
    // The last two have the full 36 characters, one with a missing dash made up for by a digit,
    // the other with a dash moved by one. Checking the length alone would let them through.
    for (const char *malformed : {"", "00112233-4455-6677-8899-aabbccddeef", "00112233-4455-6677-8899aabbccddeeff0",
                                  "0011223-34455-6677-8899-aabbccddeeff"})
        EXPECT_EQ(Uuid::TryParse(malformed), std::nullopt) << malformed;

    const Uuid random = Uuid::Random();
    EXPECT_NE(random, Uuid::Random());
    // Character 14 holds the version, 4 for random ones. Character 19 begins with the bits 10,
    // which leaves 8, 9, a or b.
    EXPECT_EQ(ToText(random)[14], '4');
    EXPECT_NE(std::string("89ab").find(ToText(random)[19]), std::string::npos);
}

TEST(Streams, NumbersLieInTheOrderAskedFor) {
    MemoryStream stream;
    stream.Write<uint16_t>(0x0102, std::endian::big);
    stream.Write<int32_t>(-2, std::endian::little);
    stream.Write(1.0, std::endian::big);
    // Two bytes of 0x0102, then -2 as fe ff ff ff with the lowest byte first, then the eight bytes
    // of 1.0 with the highest first.
    EXPECT_EQ(ToHex(stream.Content()), "0102feffffff3ff0000000000000");

    stream.SetPosition(0);
    EXPECT_EQ(stream.Read<uint16_t>(std::endian::big), 0x0102);
    EXPECT_EQ(stream.Read<int32_t>(std::endian::little), -2);
    EXPECT_EQ(stream.Read<double>(std::endian::big), 1.0);
    EXPECT_THROW(stream.Read<uint8_t>(std::endian::big), FormatError);
}

TEST(Streams, WritingReplacesWhatLiesAtThePosition) {
    MemoryStream stream(Bytes{'a', 'b', 'c', 'd'});
    stream.SetPosition(3);
    // Replaces the d and goes on past the end, so the content grows to five bytes.
    stream.Write("XY");
    EXPECT_EQ(ByteView(stream.Content()).Text(), "abcXY");
    // Shortening pulls the position back from 5 to the new end. A position at the end is valid,
    // one beyond it is not.
    stream.SetLength(2);
    EXPECT_EQ(stream.Position(), 2u);
    EXPECT_THROW(stream.SetPosition(3), OutOfRangeError);
    stream.SetPosition(1);
    EXPECT_EQ(stream.ReadToEnd(), Bytes{'b'});
}

TEST(Streams, ACountFromOutsideTakesNoMemoryInAdvance) {
    MemoryStream stream(Bytes(100));
    // The count has to be compared with the 100 bytes that are there before room is made for it;
    // otherwise the allocation would fail first, with another error.
    EXPECT_THROW(stream.ReadBytes(SIZE_MAX), FormatError);
}

TEST(Charset, WritesAndReadsOtherSetsThanItsOwn) {
    // The è tells the sets apart: c3a8 in UTF-8, e8 in ISO-8859-1 and e800 in UTF-16LE.
    for (const auto &[charset, hex] :
         {std::pair("UTF-8", "43726dc3a8"), {"ISO-8859-1", "43726de8"}, {"UTF-16LE", "430072006d00e800"}}) {
        EXPECT_EQ(ToHex(ToBytes("Crmè", charset)), hex);
        EXPECT_EQ(DecodeText(FromHex(hex), charset), "Crmè");
    }
    // A name that looks like a path is refused as a wrong argument, not as malformed data.
    EXPECT_THROW(ToBytes("a", "../latin"), ArgumentError);
}
