/*
 * Both sides keep a running fingerprint but tap the bytes at different points. An input hangs its
 * fingerprint on the tap of Input, which gets bytes as they are consumed, so a number that was
 * only looked at does not count yet. An output adds bytes when overflow is called, and only then
 * looks at its switch. Switching off keeps the fingerprint so far, and switching on again
 * continues it.
 */
#pragma once

#include "GameServices/msgpack/Input.h"
#include "GameServices/msgpack/Output.h"

// Inputs and outputs that compute the fingerprint of the bytes that pass through them. Switch this off for bytes that
// are read again, or that stand before the part to be covered.
namespace gs::msgpack {

class FingerprintingInput {
public:
    virtual bool isFingerprintingEnabled() const = 0;
    virtual void enableFingerprinting(bool flag) = 0;
    virtual const Kelvane::CommonSdk::Fingerprint &getFingerprint() const = 0;
    int64_t getFingerprintLong() const { return getFingerprint().ToLong(); }

protected:
    // Not virtual, and protected so that nobody can delete an input through this interface.
    ~FingerprintingInput() = default;
};

template <typename Source>
class FingerprintingInputOf final : public Source, public FingerprintingInput {
public:
    template <typename From>
    explicit FingerprintingInputOf(From &&from) : Source(std::forward<From>(from)) {
        // The tap points into this object, which is sound because an Input cannot be copied.
        this->tap = &fingerprint;
    }

    bool isFingerprintingEnabled() const override { return this->tap != nullptr; }
    // While the tap is set, tryRefer() returns false, so callers must be ready to copy the bytes
    // with read() instead.
    void enableFingerprinting(bool flag) override { this->tap = flag ? &fingerprint : nullptr; }
    const Kelvane::CommonSdk::Fingerprint &getFingerprint() const override { return fingerprint; }

private:
    Kelvane::CommonSdk::Fingerprint fingerprint;
};
using FingerprintingStreamInput = FingerprintingInputOf<StreamInput>;
using FingerprintingByteArrayInput = FingerprintingInputOf<ByteArrayInput>;

class FingerprintingOutput {
public:
    // Later bytes are added to this fingerprint.
    void setInitialFingerprint(const Kelvane::CommonSdk::Fingerprint &fp) { fingerprint = fp; }
    const Kelvane::CommonSdk::Fingerprint &getFingerprint() const { return fingerprint; }
    bool isFingerprintingEnabled() const { return doFingerprinting; }
    void enableFingerprinting(bool flag) { doFingerprinting = flag; }
    int64_t getFingerprintLong() const { return fingerprint.ToLong(); }

protected:
    ~FingerprintingOutput() = default;

    Kelvane::CommonSdk::Fingerprint fingerprint;
    bool doFingerprinting = true;
};

class FingerprintingStreamOutput final : public StreamOutput, public FingerprintingOutput {
public:
    explicit FingerprintingStreamOutput(Stream &outs) : StreamOutput(outs) {}

private:
    // The stream comes first: if it throws, the fingerprint does not cover the bytes that failed.
    void overflow(ByteView bytes) override {
        StreamOutput::overflow(bytes);
        if (doFingerprinting)
            fingerprint.PushBytes(bytes);
    }
};

}
