#pragma once

#include "GameServices/msgpack/Fingerprinting.h"
#include "GameServices/msgpack/MessagePackPacker.h"
#include "GameServices/xform/JXformHeader.h"

namespace gs::msgpack {
struct Slot;
}

namespace gs::xform {

class JXformUnpacker;
struct FoldedNumber;

// Writes MessagePack documents and the patches between them. Copies packed values without decoding them.
class JXformPacker : public msgpack::MessagePackPacker {
public:
    explicit JXformPacker(std::shared_ptr<msgpack::Output> output)
        : MessagePackPacker(std::move(output)), fout(dynamic_cast<msgpack::FingerprintingOutput *>(outp.get())) {}

    // Returns the header's size.
    size_t writeHeader(const JXformHeader &header);
    void writeNodeHeader(bool isObject, int32_t sizeAdjustment);
    void writeObjectOpcode(bool isLast, JXformOpType opType, std::string_view key);
    void writeArrayOpcode(bool isLast, JXformOpType opType, int32_t index);

    // Each call adds one value to the open container.
    void append(ByteView bytes);
    void appendFrom(JXformUnpacker &src);
    // Writes the value as MessagePack::globalMessagePack() writes values of its type.
    void writeField(std::string_view key, const msgpack::Slot &value);
    void appendField(std::string_view key, ByteView bytes);
    // How many values the open container still expects; negative when it got too many.
    int64_t missingCount() const { return stack.getTopCount(); }

    msgpack::Output &output() { return *outp; }
    void outputRawShort(int16_t val) { outp->writeShort(val); }
    void outputRawInt(int32_t val) { outp->writeInt(val); }

    // Fingerprints need a FingerprintingOutput. With any other output, enabling them does nothing, and getFingerprint
    // returns null.
    bool isFingerprintingEnabled() const { return fout && fout->isFingerprintingEnabled(); }
    void enableFingerprinting(bool flag);
    const Kelvane::CommonSdk::Fingerprint *getFingerprint() const { return fout ? &fout->getFingerprint() : nullptr; }
    int64_t getFingerprintLong() const { return fout ? fout->getFingerprintLong() : JXformHeader::ABSENT; }

private:
    void writeFolded(const FoldedNumber &layout, int32_t number, int whenFolded, int highBits = 0);

    msgpack::FingerprintingOutput *const fout;
};

class JXformBufferPacker : public msgpack::InMemory<JXformPacker> {
public:
    JXformBufferPacker() = default;
    explicit JXformBufferPacker(bool computeFingerprint,
                                std::shared_ptr<MemoryStream> stream = std::make_shared<MemoryStream>());

    // Both functions drop what was written before, and return the bytes of this value alone.
    Bytes packBytes(const msgpack::Slot &value);
    Bytes packBytesFrom(JXformUnpacker &src);
};

}
