/*
 * Checks polynomials whose coefficients are the bits of a number, then the fingerprint computed
 * with one, which has to agree with the common library's Fingerprint.
 */
#include "CommonSdk/Data/Fingerprint.h"
#include "GameServices/fingerprint/RabinFingerprintLong.h"

#include <gtest/gtest.h>

namespace gs::fingerprint {
namespace {

Polynomial Bits(int64_t coefficients) { return Polynomial::createFromLong(coefficients); }

TEST(Polynomial, CalculatesOverGF2) {
    EXPECT_EQ(Bits(7).ToString(), "x^2 + x^1 + 1");
    // Coefficients add modulo 2, so (x + 1)(x + 1) loses its middle term and 3 times 3 is 5.
    EXPECT_EQ(Bits(3).multiply(Bits(3)), Bits(5));
    EXPECT_EQ(Bits(0b1011).mod(Bits(0b101)), Polynomial::ONE());
    // A zero divisor leaves the value as it is.
    EXPECT_EQ(Bits(5).mod(Polynomial()), Bits(5));
    EXPECT_EQ(Bits(7).multiply(Bits(3)).gcd(Bits(7).multiply(Polynomial::X())), Bits(7));
    EXPECT_EQ(Bits(-1).shiftLeft(4).toHexString(), "FFFFFFFFFFFFFFFF0");
    for (int a = 0; a < 16; ++a)
        for (int b = 0; b < 16; ++b)
            EXPECT_EQ(Bits(a).CompareTo(Bits(b)), (a > b) - (a < b));
}

TEST(RabinFingerprintLong, IsTheFingerprintOfDataTrees) {
    RabinFingerprintLong rabin(Bits(0x25668C2632E6DD));
    rabin.pushBytes("abcd");
    rabin.pushBytes("efgh");
    EXPECT_EQ(rabin.ToString(), "B14386674FA0A");
    // A copy starts at 0 and does not take over the bytes pushed so far.
    EXPECT_EQ(RabinFingerprintLong(rabin).getFingerprintLong(), 0);

    rabin.reset();
    Kelvane::CommonSdk::Fingerprint ofTrees;
    for (int index = 0; index < 5000; ++index) {
        rabin.pushByte(uint8_t(index * index >> 3));
        ofTrees.PushByte(uint8_t(index * index >> 3));
    }
    EXPECT_EQ(rabin.getFingerprintLong(), ofTrees.ToLong());
}

}
}
