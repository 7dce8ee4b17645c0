/*
 * Converts between 64-bit numbers and bytes by shifting, so the result doesn't depend on the
 * machine's byte order.
 */
#include "GameServices/util/NumericUtils.h"

#include "Foundation/Errors.h"
#include "Foundation/Text.h"

#include <algorithm>

namespace gs::util {

// Subtracts instead of adding, as offset + length could wrap around and pass.
static void RequireBytes(size_t size, size_t offset, size_t length) {
    if (offset > size || length > size - offset)
        throw OutOfRangeError("The number reaches beyond the end of its bytes");
}

Bytes Base64URLSafe::Decode(std::string_view text) { return FromBase64(Replace(Replace(text, "-", "+"), "_", "/")); }

Bytes NumericUtils::ToBytes(int64_t value) {
    Bytes bytes(sizeof value);
    ToBytes(value, bytes, 0, bytes.size());
    return bytes;
}

void NumericUtils::ToBytes(int64_t value, std::span<uint8_t> bytes, size_t offset, size_t length) {
    RequireBytes(bytes.size(), offset, length);
    // The shift starts over after eight bytes: index 9 shifts by 8, like index 1.
    for (size_t i = 0; i < length; ++i)
        bytes[offset + i] = uint8_t(uint64_t(value) >> (i % sizeof value * 8));
}

// Counts outside 0 to 8 are clamped. Missing high bytes are zero, without sign extension: a single
// byte 0xFF gives 255, not -1.
int64_t NumericUtils::BytesToLong(ByteView bytes, size_t offset, int count) {
    const size_t length = size_t(std::clamp(count, 0, 8));
    RequireBytes(bytes.size(), offset, length);
    uint64_t value = 0;
    for (size_t i = 0; i < length; ++i)
        value |= uint64_t(bytes[offset + i]) << (i * 8);
    return int64_t(value);
}

}
