#pragma once

#include "GameServices/fingerprint/Polynomial.h"

#include <algorithm>

namespace gs::fingerprint {

// Takes bytes, and returns the fingerprint of all bytes so far.
template <typename T>
class Fingerprint {
public:
    virtual ~Fingerprint() = default;

    virtual void pushBytes(ByteView bytes) = 0;
    virtual void pushByte(uint8_t b) = 0;
    virtual void reset() = 0;
    virtual T getFingerprint() const = 0;
};

// The bytes, read as one long polynomial, modulo a given polynomial.
class AbstractFingerprint : public Fingerprint<Polynomial> {
public:
    explicit AbstractFingerprint(Polynomial poly) : poly(std::move(poly)) {}

    void pushBytes(ByteView bytes) override;
    std::string ToString() const { return getFingerprint().toHexString(); }

protected:
    const Polynomial poly;
};

// A fingerprint for any modulus of degree 8 to 54. Configurations and transforms use data::Fingerprint, whose modulus
// and table are fixed at compile time.
class RabinFingerprintLong final : public AbstractFingerprint {
public:
    using PushTable = std::array<int64_t, 512>;

    explicit RabinFingerprintLong(Polynomial poly, std::shared_ptr<const PushTable> pushTable = nullptr);
    // Shares the table of the other fingerprint, but begins with the fingerprint 0.
    RabinFingerprintLong(const RabinFingerprintLong &other) : RabinFingerprintLong(other.poly, other.pushTable) {}

    // Returns the table with which pushByte keeps the fingerprint's degree below that of poly. The index is the bits
    // that a new byte pushes too high; XOR with the entry replaces them by their remainder.
    static std::shared_ptr<const PushTable> precomputePushTable(const Polynomial &poly);

    void pushBytes(ByteView bytes) override {
        std::ranges::for_each(bytes, [this](uint8_t b) { pushByte(b); });
    }
    void pushByte(uint8_t b) override {
        fingerprint = (fingerprint << 8 | b) ^ (*pushTable)[size_t(fingerprint >> shift & 0x1FF)];
    }
    void reset() override { fingerprint = 0; }
    Polynomial getFingerprint() const override { return Polynomial::createFromLong(fingerprint); }
    int64_t getFingerprintLong() const { return fingerprint; }

private:
    const std::shared_ptr<const PushTable> pushTable;
    const int shift;
    int64_t fingerprint = 0;
};

}
