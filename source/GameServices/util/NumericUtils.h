#pragma once

#include "Foundation/Bytes.h"

namespace gs::util {

// Base64 whose characters are allowed in file names and URLs. The padding is kept.
class Base64URLSafe {
public:
    static std::string Encode(ByteView bytes) { return ToBase64Url(bytes); }
    // Throws a FormatError if the text is malformed.
    static Bytes Decode(std::string_view text);
};

// 64-bit numbers as bytes, the lowest first. An offset or length beyond the bytes throws an OutOfRangeError.
class NumericUtils {
public:
    static Bytes ToBytes(int64_t value);
    // If the length is above eight, the eight bytes are repeated.
    static void ToBytes(int64_t value, std::span<uint8_t> bytes, size_t offset, size_t length);
    static int64_t BytesToLong(ByteView bytes, size_t offset, int count = 8);

    // The text has twelve characters.
    static std::string ToBase64URLSafe(int64_t value) { return Base64URLSafe::Encode(ToBytes(value)); }
    static int64_t ToLongFromBase64URLSafe(std::string_view text) {
        return BytesToLong(Base64URLSafe::Decode(text), 0);
    }
};

}
