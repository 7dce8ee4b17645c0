/*
 * Turns bytes into hexadecimal and Base64 text and back, computes digests, compresses and inflates
 * data, and draws random bytes and identifiers. Both Base64 alphabets share one writer and one
 * reader, GZip and bare DEFLATE share one pair of zlib loops steered by the Frame, and identifiers
 * go through the hexadecimal functions. Malformed input and failures of a library or the system
 * become exceptions, except that Uuid::TryParse returns nothing for a bad text. Md5Stream keeps
 * state from call to call; the free functions keep none.
 */
#include "Foundation/Bytes.h"

#include "Foundation/Errors.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cstring>
#include <limits>

namespace Foundation {

static int HexValue(char digit) {
    if (digit >= '0' && digit <= '9')
        return digit - '0';
    // Setting the bit 0x20 maps 'A' (0x41) to 'a' (0x61), so one range check serves both letter
    // cases.
    const char lower = digit | 0x20;
    return lower >= 'a' && lower <= 'f' ? lower - 'a' + 10 : -1;
}

// Reads two digits for each byte of the target.
static bool ReadHex(std::string_view digits, std::span<uint8_t> target) {
    // This also catches an odd number of digits: FromHex gives "abc" a target of one byte, and 3
    // is not 2.
    if (digits.size() != target.size() * 2)
        return false;
    for (size_t i = 0; i < target.size(); i++) {
        const int high = HexValue(digits[i * 2]);
        const int low = HexValue(digits[i * 2 + 1]);
        // The pairs before a bad one are already written, so a caller must drop the target when
        // this returns false.
        if (high < 0 || low < 0)
            return false;
        target[i] = static_cast<uint8_t>(high << 4 | low);
    }
    return true;
}

std::string ToHex(ByteView bytes, LetterCase letterCase) {
    const char *digits = letterCase == LetterCase::Lower ? "0123456789abcdef" : "0123456789ABCDEF";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (const uint8_t byte : bytes) {
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

Bytes FromHex(std::string_view text) {
    Bytes bytes(text.size() / 2);
    if (!ReadHex(text, bytes))
        throw FormatError("The text is not made of pairs of hexadecimal digits");
    return bytes;
}

static constexpr std::string_view base64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
static constexpr std::string_view base64UrlDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";

static std::string WriteBase64(ByteView bytes, std::string_view digits, Padding padding) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    uint32_t bits = 0;
    int bitCount = 0;
    for (const uint8_t byte : bytes) {
        bits = bits << 8 | byte;
        // Takes six bits at a time from the top of the bits not yet written. The byte 0x4D gives
        // 77 >> 2 = 19, a "T", and leaves two bits. Old bits may run out of the 32-bit number, as
        // at most 12 are ever pending.
        for (bitCount += 8; bitCount >= 6; bitCount -= 6)
            text += digits[bits >> (bitCount - 6) & 63];
    }
    // Fills the last digit with zero bits from the right: the two bits left of 0x4D become 77 << 4
    // & 63 = 16, a "Q", and padding makes it "TQ==".
    if (bitCount > 0)
        text += digits[bits << (6 - bitCount) & 63];
    while (padding == Padding::Keep && text.size() % 4 != 0)
        text += '=';
    return text;
}

static Bytes ReadBase64(std::string_view text, std::string_view digits, bool needsPadding) {
    const auto malformed = [] { return FormatError("The text is not valid Base64"); };

    std::string_view body = text;
    // Removes two signs at most. A third one stays in the body and fails below, because it is not
    // a digit.
    while (body.ends_with('=') && text.size() - body.size() < 2)
        body.remove_suffix(1);
    const bool isPadded = body.size() < text.size();
    // One digit beyond a group of four holds six bits, too few for a byte. Padding, where it is
    // required or present, must complete the last group: "TQ=" always fails, while "TQ" passes
    // only for the URL form.
    if (body.size() % 4 == 1 || ((needsPadding || isPadded) && text.size() % 4 != 0))
        throw malformed();

    // Maps each possible byte to its digit's value, or to -1. The index is cast to uint8_t because
    // a char may be negative.
    std::array<int8_t, 256> values;
    values.fill(-1);
    for (size_t i = 0; i < digits.size(); i++)
        values[static_cast<uint8_t>(digits[i])] = static_cast<int8_t>(i);

    Bytes bytes;
    bytes.reserve(body.size() * 3 / 4);
    uint32_t bits = 0;
    int bitCount = 0;
    for (const char digit : body) {
        const int value = values[static_cast<uint8_t>(digit)];
        if (value < 0)
            throw malformed();
        bits = bits << 6 | static_cast<uint32_t>(value);
        bitCount += 6;
        if (bitCount >= 8) {
            bitCount -= 8;
            // The cast cuts off the bits of earlier bytes. For "TQ", 19 << 6 | 16 is 1232, and
            // 1232 >> 4 is 77, the byte 0x4D.
            bytes.push_back(static_cast<uint8_t>(bits >> bitCount));
        }
    }
    // The two or four bits left over must be zero, as the writer leaves them. Otherwise "TR=="
    // would be read as the same byte as "TQ==".
    const bool hasStrayBits = (bits & ((1u << bitCount) - 1)) != 0;
    if (hasStrayBits)
        throw malformed();
    return bytes;
}

std::string ToBase64(ByteView bytes) { return WriteBase64(bytes, base64Digits, Padding::Keep); }
Bytes FromBase64(std::string_view text) { return ReadBase64(text, base64Digits, true); }
std::string ToBase64Url(ByteView bytes, Padding padding) { return WriteBase64(bytes, base64UrlDigits, padding); }
Bytes FromBase64Url(std::string_view text) { return ReadBase64(text, base64UrlDigits, false); }

// Takes OpenSSL's result of 1 or 0, and also the pointer that HMAC returns, which is null on
// failure.
static void RequireCrypto(bool succeeded) {
    if (!succeeded)
        throw InvalidOperationError("The digest could not be computed");
}

Md5Digest Md5(ByteView bytes) {
    Md5Digest digest;
    RequireCrypto(EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr));
    return digest;
}

Sha256Digest Sha256(ByteView bytes) {
    Sha256Digest digest;
    RequireCrypto(EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_sha256(), nullptr));
    return digest;
}

Sha256Digest HmacSha256(ByteView bytes, ByteView key) {
    Sha256Digest digest;
    RequireCrypto(HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), bytes.data(), bytes.size(),
                       digest.data(), nullptr));
    return digest;
}

// Defined here so that the header does not need OpenSSL. The state is freed together with the
// Context.
struct Md5Stream::Context {
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> state{EVP_MD_CTX_new(), &EVP_MD_CTX_free};

    void Start() { RequireCrypto(EVP_DigestInit_ex(state.get(), EVP_md5(), nullptr)); }
};

Md5Stream::Md5Stream() : context(std::make_unique<Context>()) { context->Start(); }
// The destructor must stand where Context is complete, since the unique_ptr deletes it here.
Md5Stream::~Md5Stream() = default;

void Md5Stream::Add(ByteView bytes) {
    RequireCrypto(EVP_DigestUpdate(context->state.get(), bytes.data(), bytes.size()));
}

Md5Digest Md5Stream::Finish() {
    Md5Digest digest;
    RequireCrypto(EVP_DigestFinal_ex(context->state.get(), digest.data(), nullptr));
    // OpenSSL accepts no more data after the final step until the context is initialised again.
    context->Start();
    return digest;
}

// Different lengths return false at once, so the time can tell the length but not the contents.
// The size check must come first, because CRYPTO_memcmp reads the same count from both.
bool EqualInConstantTime(ByteView a, ByteView b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

// The wrapper around compressed data. The values are zlib's windowBits.
enum class Frame { None = -MAX_WBITS, GZip = MAX_WBITS + 16 };

static void SetInput(z_stream &stream, ByteView bytes) {
    // zlib counts input in a uInt, which may be narrower than size_t; a larger size would be cut
    // silently.
    if (bytes.size() > std::numeric_limits<uInt>::max())
        throw OutOfRangeError("Too much data to compress or inflate at once");
    // The stream only points to the caller's bytes, so they must outlive it. zlib does not write
    // to its input; the cast merely suits the type of the field.
    stream.next_in = const_cast<Bytef *>(bytes.data());
    stream.avail_in = static_cast<uInt>(bytes.size());
}

// Runs `step` (deflate or inflate) once, and adds the bytes that come out to `output`.
static int Advance(z_stream &stream, int (*step)(z_stream *, int), int flush, Bytes &output) {
    std::array<uint8_t, 16384> block;
    stream.next_out = block.data();
    stream.avail_out = block.size();
    const int result = step(&stream, flush);
    // The step has moved next_out behind the last byte it wrote, so only the filled part of the
    // block is added.
    output.insert(output.end(), block.data(), stream.next_out);
    return result;
}

static Bytes Compress(ByteView bytes, Frame frame) {
    z_stream stream{};
    SetInput(stream, bytes);
    const int memoryLevel = 8;
    // Data of this size is a picture that somebody waits for: the faster level takes half of the time, and the result
    // is a fifth larger.
    const int level = bytes.size() > 1 << 20 ? Z_BEST_SPEED : Z_DEFAULT_COMPRESSION;
    if (deflateInit2(&stream, level, Z_DEFLATED, static_cast<int>(frame), memoryLevel, Z_DEFAULT_STRATEGY) != Z_OK)
        throw InvalidOperationError("Compressing could not start");
    // Frees zlib's state on every way out, including an exception while the output grows.
    const std::unique_ptr<z_stream, decltype(&deflateEnd)> end(&stream, &deflateEnd);

    Bytes output;
    while (Advance(stream, &deflate, Z_FINISH, output) != Z_STREAM_END)
        ;
    return output;
}

// Returns the content's size as the end of a GZip file gives it, or 0. The size may be wrong, or that of the last of
// several streams, so it only serves to reserve memory.
static size_t ToldSize(ByteView bytes, Frame frame) {
    uint32_t told = 0;
    if (frame != Frame::GZip || bytes.size() < sizeof told)
        return 0;
    std::memcpy(&told, bytes.data() + bytes.size() - sizeof told, sizeof told);
    // DEFLATE can't shrink data by more than about this factor. If 1,000 bytes tell of more than
    // 1,032,000, the number is wrong and nothing is reserved for it.
    const size_t largestFactor = 1032;
    return told <= bytes.size() * largestFactor ? told : 0;
}

static Bytes Decompress(ByteView bytes, Frame frame, size_t sizeLimit) {
    z_stream stream{};
    SetInput(stream, bytes);
    if (inflateInit2(&stream, static_cast<int>(frame)) != Z_OK)
        throw InvalidOperationError("Inflating could not start");
    const std::unique_ptr<z_stream, decltype(&inflateEnd)> end(&stream, &inflateEnd);

    Bytes output;
    // The limit also caps the reservation, so a false size can't claim more memory than the caller
    // allows.
    output.reserve(std::min(ToldSize(bytes, frame), sizeLimit));
    while (true) {
        const int result = Advance(stream, &inflate, Z_NO_FLUSH, output);
        // Checked after each block, so the output exceeds the limit by one block at most before
        // this throws.
        if (output.size() > sizeLimit)
            throw FormatError("The inflated data is larger than " + std::to_string(sizeLimit) + " bytes");
        // The end of a stream is not enough: all input must be used up too. Bytes after bare
        // DEFLATE data are therefore an error, and those after a GZip stream must form another
        // one.
        if (result == Z_STREAM_END && stream.avail_in == 0)
            return output;
        // A GZip file may consist of several streams, one after the other.
        const bool goesOn = result == Z_STREAM_END && frame == Frame::GZip && inflateReset(&stream) == Z_OK;
        // When the input ends too early, inflate makes no progress and returns Z_BUF_ERROR, which
        // lands here. Empty input does the same.
        if (result != Z_OK && !goesOn)
            throw FormatError("The compressed data is broken or cut off");
    }
}

Bytes GZipCompress(ByteView bytes) { return Compress(bytes, Frame::GZip); }
Bytes GZipDecompress(ByteView bytes, size_t sizeLimit) { return Decompress(bytes, Frame::GZip, sizeLimit); }
Bytes Deflate(ByteView bytes) { return Compress(bytes, Frame::None); }
Bytes Inflate(ByteView bytes, size_t sizeLimit) { return Decompress(bytes, Frame::None, sizeLimit); }

void FillRandom(std::span<uint8_t> target) {
    // getentropy refuses more than 256 bytes per call, so 600 bytes are fetched as 256, 256 and
    // 88.
    const size_t mostAtOnce = 256;
    while (!target.empty()) {
        const auto part = target.first(std::min(target.size(), mostAtOnce));
        if (getentropy(part.data(), part.size()) != 0)
            throw InvalidOperationError("The system's random source does not answer");
        target = target.subspan(part.size());
    }
}

Uuid Uuid::Random() {
    Uuid uuid;
    FillRandom(uuid.bytes);
    // The bits that mark version 4 and the common layout.
    uuid.bytes[6] = (uuid.bytes[6] & 0x0F) | 0x40;
    // Keeps the lower six bits and sets the upper two to 10: 0xFF becomes 0xBF.
    uuid.bytes[8] = (uuid.bytes[8] & 0x3F) | 0x80;
    return uuid;
}

std::optional<Uuid> Uuid::TryParse(std::string_view text) {
    std::string digits(text);
    if (text.size() == 36) {
        // Goes from back to front, so that erasing a hyphen doesn't shift those still to be
        // checked. A text of any other length skips this, and ReadHex then accepts only 32 digits.
        for (const size_t hyphen : {23, 18, 13, 8}) {
            if (digits[hyphen] != '-')
                return std::nullopt;
            digits.erase(hyphen, 1);
        }
    }
    Uuid uuid;
    return ReadHex(digits, uuid.bytes) ? std::optional(uuid) : std::nullopt;
}

std::string ToText(const Uuid &uuid) {
    std::string text = ToHex(uuid.bytes);
    // Goes from front to back, because the positions are those in the finished text: each
    // insertion moves the rest into place for the next.
    for (const size_t hyphen : {8, 13, 18, 23})
        text.insert(hyphen, 1, '-');
    return text;
}

}
