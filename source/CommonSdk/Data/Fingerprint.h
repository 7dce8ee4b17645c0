#pragma once

#include "Foundation/Bytes.h"

namespace Kelvane::CommonSdk {

// A running 53-bit fingerprint: the remainder of all bytes, read as one long polynomial over GF(2), modulo a fixed one.
// It reveals accidental damage, but not deliberate changes.
class Fingerprint {
public:
    Fingerprint() = default;
    explicit Fingerprint(ByteView bytes) { PushBytes(bytes); }

    void PushByte(uint8_t byte) { fingerprint = (fingerprint << 8 | byte) ^ pushTable[fingerprint >> (degree - 8)]; }
    void PushBytes(ByteView bytes) {
        for (const uint8_t byte : bytes)
            PushByte(byte);
    }
    void Reset() { fingerprint = 0; }
    // A number from 0 to 2^53 - 1.
    int64_t ToLong() const { return int64_t(fingerprint); }

private:
    // The bits are the polynomial's coefficients.
    static constexpr uint64_t polynomial = 0x25668C2632E6DD;
    static constexpr int degree = 53;

    // PushByte shifts the fingerprint's top 8 bits beyond the polynomial's degree. XORing this table's entry for these
    // bits replaces them by their remainder modulo the polynomial.
    static constexpr std::array<uint64_t, 256> pushTable = [] {
        std::array<uint64_t, 256> table{};
        for (uint64_t byte = 0; byte < table.size(); ++byte) {
            uint64_t remainder = byte << degree;
            for (int bit = 7; bit >= 0; --bit)
                if (remainder >> (degree + bit) & 1)
                    remainder ^= polynomial << bit;
            table[byte] = byte << degree ^ remainder;
        }
        return table;
    }();

    uint64_t fingerprint = 0;
};

}
