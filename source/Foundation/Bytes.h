#pragma once

#include <array>
#include <compare>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Foundation {

using Bytes = std::vector<uint8_t>;

// A view of bytes that are stored elsewhere. A text gives its UTF-8 bytes.
class ByteView : public std::span<const uint8_t> {
public:
    using span::span;
    ByteView(std::span<const uint8_t> bytes) : span(bytes) {}
    ByteView(std::string_view text) : span(reinterpret_cast<const uint8_t *>(text.data()), text.size()) {}
    ByteView(const std::string &text) : ByteView(std::string_view(text)) {}
    ByteView(const char *text) : ByteView(std::string_view(text)) {}

    std::string_view Text() const { return {reinterpret_cast<const char *>(data()), size()}; }
    Bytes Copy() const { return {begin(), end()}; }
};

// Conversions between bytes and text. Reading is strict: whatever the writer would not have written (other characters,
// blanks, wrong padding) is a FormatError. Only the letter case of hexadecimal digits is free.
enum class LetterCase { Lower, Upper };
enum class Padding { Keep, Omit };

std::string ToHex(ByteView bytes, LetterCase letterCase = LetterCase::Lower);
Bytes FromHex(std::string_view text);
std::string ToBase64(ByteView bytes);
Bytes FromBase64(std::string_view text);
// Base64 with "-" and "_" in place of "+" and "/". Reading accepts texts with or without padding.
std::string ToBase64Url(ByteView bytes, Padding padding = Padding::Keep);
Bytes FromBase64Url(std::string_view text);

using Md5Digest = std::array<uint8_t, 16>;
using Sha256Digest = std::array<uint8_t, 32>;

Md5Digest Md5(ByteView bytes);
Sha256Digest Sha256(ByteView bytes);
Sha256Digest HmacSha256(ByteView bytes, ByteView key);

// The MD5 digest of data that is added piece by piece.
class Md5Stream {
public:
    Md5Stream();
    ~Md5Stream();

    void Add(ByteView bytes);
    // Returns the digest of everything added. The next call of Add begins a new digest.
    Md5Digest Finish();

private:
    struct Context;
    std::unique_ptr<Context> context;
};

// Compares signatures and other secrets: the time it takes doesn't reveal how many bytes are equal.
bool EqualInConstantTime(ByteView a, ByteView b);

// The usual limit for the size of decompressed data, in bytes. Data that would exceed it, or is broken or cut off, is a
// FormatError.
inline constexpr size_t defaultInflatedLimit = 256 << 20;

Bytes GZipCompress(ByteView bytes);
Bytes GZipDecompress(ByteView bytes, size_t sizeLimit = defaultInflatedLimit);
// DEFLATE data without any header, as in ZIP archives.
Bytes Deflate(ByteView bytes);
Bytes Inflate(ByteView bytes, size_t sizeLimit = defaultInflatedLimit);

// Fills the target from the system's random source: for identifiers and secrets, never for the game's rules.
void FillRandom(std::span<uint8_t> target);

// A universally unique identifier; its bytes are in the order of its text.
struct Uuid {
    std::array<uint8_t, 16> bytes{};

    static Uuid Random();
    // Reads 32 hexadecimal digits, with the four hyphens or with none.
    static std::optional<Uuid> TryParse(std::string_view text);

    auto operator<=>(const Uuid &) const = default;
};
// Returns text of the form "00112233-4455-6677-8899-aabbccddeeff".
std::string ToText(const Uuid &uuid);

}

template <>
struct std::hash<Foundation::Uuid> {
    size_t operator()(const Foundation::Uuid &uuid) const noexcept {
        return std::hash<std::string_view>()({reinterpret_cast<const char *>(uuid.bytes.data()), uuid.bytes.size()});
    }
};

using namespace Foundation;
