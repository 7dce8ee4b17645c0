#pragma once

#include "Foundation/Bytes.h"

namespace gs::util {

// Base64 for names and addresses, with its padding.
class Base64URLSafe {
public:
    static std::string Encode(ByteView bytes) { return ToBase64Url(bytes); }
    // Anything malformed is a FormatError.
    static Bytes Decode(std::string_view text);
};

// 64-bit numbers as bytes, the lowest first. A place beyond the bytes is an OutOfRangeError.
class NumericUtils {
public:
    static Bytes ToBytes(int64_t value);
    // More than eight begin again with the lowest.
    static void ToBytes(int64_t value, std::span<uint8_t> bytes, size_t offset, size_t length);
    static int64_t BytesToLong(ByteView bytes, size_t offset, int count = 8);

    // Twelve characters.
    static std::string ToBase64URLSafe(int64_t value) { return Base64URLSafe::Encode(ToBytes(value)); }
    static int64_t ToLongFromBase64URLSafe(std::string_view text) {
        return BytesToLong(Base64URLSafe::Decode(text), 0);
    }
};

}
