#pragma once

#include <bitset>
#include <cstdint>
#include <functional>
#include <string>
#include <utility>

namespace Norvex {

// 64 flags in one integer. Index 0 is the lowest bit; indices beyond 63 wrap around.
struct BitArray64 {
    // Iterates over all bits from the lowest, each with its index and whether it is set.
    class Enumerator {
    public:
        explicit constexpr Enumerator(uint64_t bits) : bits(bits) {}
        constexpr bool Next() { return ++index < 64; }
        constexpr std::pair<int, bool> Current() const { return {index, (bits & MaskOf(index)) != 0}; }

    private:
        uint64_t bits;
        int index = -1;
    };

    constexpr void SetBit(int index) { SetBits(MaskOf(index)); }
    constexpr void UnsetBit(int index) { UnsetBits(MaskOf(index)); }
    constexpr uint64_t GetBits(uint64_t mask) const { return Bits & mask; }
    constexpr void SetBits(uint64_t mask) { Bits |= mask; }
    constexpr void UnsetBits(uint64_t mask) { Bits &= ~mask; }

    constexpr Enumerator GetEnumerator() const { return Enumerator(Bits); }
    // All bits as "1" and "0", beginning with the highest.
    std::string ToString() const { return std::bitset<64>(Bits).to_string(); }
    constexpr bool operator==(const BitArray64 &) const = default;

    uint64_t Bits = 0;

private:
    static constexpr uint64_t MaskOf(int index) { return uint64_t(1) << (index & 63); }
};

}

template <>
struct std::hash<Norvex::BitArray64> {
    size_t operator()(const Norvex::BitArray64 &flags) const noexcept { return std::hash<uint64_t>()(flags.Bits); }
};
