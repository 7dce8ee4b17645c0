#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

// The binary format of node headers and opcodes. Each contains a number. A small one is part of the first byte; any
// other follows a marker, as a signed number of 1, 2 or 4 bytes.
namespace gs::xform {

struct FoldedNumber {
    bool isFolded(int32_t number) const { return number >= least && number <= most; }
    // Returns the index of the number's marker: 0 if the number needs 1 byte, 1 if 2 bytes, 2 if 4 bytes.
    static size_t widthIndex(int32_t number) {
        return number == int8_t(number) ? 0 : number == int16_t(number) ? 1 : 2;
    }
    // The length in bytes, including the first byte.
    size_t lengthOf(int32_t number) const { return isFolded(number) ? 1 : 1 + (size_t(1) << widthIndex(number)); }

    int32_t least;
    int32_t most;
    std::array<uint8_t, 3> markers;
};

inline constexpr FoldedNumber objectAdjustment{-32, 63, {0x40, 0x50, 0x60}};
inline constexpr FoldedNumber arrayAdjustment{-32, 31, {0xC0, 0xD0, 0x70}};
// A length that fits into the first byte is stored less 1, since no key is empty.
inline constexpr FoldedNumber keyLength{1, 29, {29, 30, 31}};
inline constexpr FoldedNumber arrayIndex{0, 12, {13, 14, 15}};

inline constexpr uint8_t endBit = 0x80;

}
