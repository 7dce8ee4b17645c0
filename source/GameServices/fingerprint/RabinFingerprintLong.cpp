/*
 * Checks the modulus and builds the table that spares pushByte a polynomial division for each
 * byte.
 */
#include "GameServices/fingerprint/RabinFingerprintLong.h"

#include "Foundation/Errors.h"

namespace gs::fingerprint {

void AbstractFingerprint::pushBytes(ByteView bytes) {
    for (const uint8_t b : bytes)
        pushByte(b);
}

RabinFingerprintLong::RabinFingerprintLong(Polynomial modulus, std::shared_ptr<const PushTable> table)
    : AbstractFingerprint(std::move(modulus)), pushTable(table ? std::move(table) : precomputePushTable(poly)),
      shift(int(poly.degree()) - 8) {
    // Below 8, `shift` would be negative. At 54, the highest table index reaches x^62, the last
    // bit below the sign.
    if (poly.degree() < 8 || poly.degree() > 54)
        throw OutOfRangeError("The degree of the modulus must be from 8 to 54");
}

auto RabinFingerprintLong::precomputePushTable(const Polynomial &poly) -> std::shared_ptr<const PushTable> {
    const auto table = std::make_shared<PushTable>();
    for (size_t i = 0; i < table->size(); ++i) {
        const Polynomial f = Polynomial::createFromLong(int64_t(i)).shiftLeft(poly.degree());
        // Holds both the high bits to clear and the remainder that replaces them. Entry 1 is thus
        // the modulus itself.
        for (const uint8_t byte : f.Xor(f.mod(poly)).toBigInteger())
            (*table)[i] = (*table)[i] << 8 | byte;
    }
    return table;
}

}
