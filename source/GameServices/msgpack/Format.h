#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

// What writer and reader both know of the MessagePack format.
namespace gs::msgpack {

enum class ValueType : uint8_t { NIL, BOOLEAN, INTEGER, FLOAT, ARRAY, MAP, RAW, LONG, ULONG };
std::string ToText(ValueType type);

// The type bytes. The short forms hold their size in the low bits.
namespace head {
inline constexpr uint8_t fixMap = 0x80, fixArray = 0x90, fixRaw = 0xa0, nil = 0xc0, unused = 0xc1, no = 0xc2,
                         yes = 0xc3, bin8 = 0xc4, bin16 = 0xc5, bin32 = 0xc6, float32 = 0xca, float64 = 0xcb,
                         uint8 = 0xcc, uint16 = 0xcd, uint32 = 0xce, uint64 = 0xcf, int8 = 0xd0, int16 = 0xd1,
                         int32 = 0xd2, int64 = 0xd3, raw8 = 0xd9, raw16 = 0xda, raw32 = 0xdb, array16 = 0xdc,
                         array32 = 0xdd, map16 = 0xde, map32 = 0xdf, negativeFixInt = 0xe0;
}

// What a type byte announces.
struct Form {
    bool isValid = false;
    ValueType type = ValueType::NIL;
    // How many bytes the following number has: the value itself, or the size of a raw, array or map.
    uint8_t width = 0;
    // The size of a raw, array or map whose type byte contains it.
    uint8_t size = 0;
};

inline constexpr std::array<Form, 256> forms = [] {
    using enum ValueType;
    std::array<Form, 256> table;
    const auto set = [&](int byte, ValueType type, int width, int size = 0) {
        table[size_t(byte)] = {true, type, uint8_t(width), uint8_t(size)};
    };
    for (int number = -32; number < 128; ++number)
        set(uint8_t(number), INTEGER, 0);
    for (int size = 0; size < 16; ++size) {
        set(head::fixMap + size, MAP, 0, size);
        set(head::fixArray + size, ARRAY, 0, size);
    }
    for (int size = 0; size < 32; ++size)
        set(head::fixRaw + size, RAW, 0, size);
    for (int step = 0; step < 3; ++step) {
        set(head::bin8 + step, RAW, 1 << step);
        set(head::raw8 + step, RAW, 1 << step);
        set(head::uint8 + step, step < 2 ? INTEGER : LONG, 1 << step);
        set(head::int8 + step, INTEGER, 1 << step);
    }
    for (int step = 0; step < 2; ++step) {
        set(head::no + step, BOOLEAN, 0);
        set(head::float32 + step, FLOAT, 4 << step);
        set(head::array16 + step, ARRAY, 2 << step);
        set(head::map16 + step, MAP, 2 << step);
    }
    set(head::nil, NIL, 0);
    set(head::uint64, ULONG, 8);
    set(head::int64, LONG, 8);
    return table;
}();

// Turns a number's bytes around: to the format's order, most significant first, and back.
template <typename T>
T Swapped(T number) {
    static_assert(std::endian::native == std::endian::little);
    if constexpr (sizeof(T) == 1)
        return number;
    else if constexpr (sizeof(T) == 2)
        return std::bit_cast<T>(__builtin_bswap16(std::bit_cast<uint16_t>(number)));
    else if constexpr (sizeof(T) == 4)
        return std::bit_cast<T>(__builtin_bswap32(std::bit_cast<uint32_t>(number)));
    else
        return std::bit_cast<T>(__builtin_bswap64(std::bit_cast<uint64_t>(number)));
}

// Most texts are ASCII, and need no further check.
inline bool IsAscii(std::string_view text) {
    const auto load = [&](auto word, size_t at) {
        std::memcpy(&word, text.data() + at, sizeof word);
        return word;
    };
    const size_t size = text.size();
    uint64_t bits = 0;
    if (size >= 8) {
        for (size_t at = 0; at + 8 < size; at += 8)
            bits |= load(uint64_t(), at);
        bits |= load(uint64_t(), size - 8);
    } else if (size >= 4) {
        bits = load(uint32_t(), 0) | load(uint32_t(), size - 4);
    } else if (size > 0) {
        bits = uint8_t(text[0] | text[size / 2] | text[size - 1]);
    }
    return (bits & 0x8080808080808080) == 0;
}

// Replaces every byte that is not part of a character by U+FFFD.
std::string ToValidUtf8(std::string_view text);
// Throws a MessagePackException unless the text is UTF-8.
void RequireUtf8(std::string_view text);

}
