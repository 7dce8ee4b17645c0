#pragma once

#include "GameServices/msgpack/Fingerprinting.h"
#include "GameServices/msgpack/MessagePackUnpacker.h"
#include "GameServices/xform/JXformHeader.h"

namespace gs::xform {

class JXformPacker;
struct FoldedNumber;

// Reads the pieces of a transform as well as MessagePack values, and can go back to read a value again.
class JXformUnpacker : public msgpack::MessagePackUnpacker {
public:
    explicit JXformUnpacker(Stream &stream, bool computeFingerprint = false);
    explicit JXformUnpacker(ByteView bytes, bool computeFingerprint = false);
    explicit JXformUnpacker(std::unique_ptr<msgpack::Input> input)
        : MessagePackUnpacker(std::move(input)), fin(dynamic_cast<msgpack::FingerprintingInput *>(inp.get())) {}

    JXformHeader readHeader();
    JXformNodeHeader readNodeHeader();
    JXformObjectOpcode readObjectOpcode();
    JXformArrayOpcode readArrayOpcode();

    // The raw functions read numbers that have no type byte before them.
    int8_t readRawByte() { return inp->readByte(); }
    int16_t readRawShort() { return consumed(inp->getShort()); }
    int32_t readRawInt() { return consumed(inp->getInt()); }
    int64_t readRawLong() { return consumed(inp->getLong()); }

    // Copies the next value byte for byte, with all that is in it.
    void copyRaw(JXformPacker &outp);

    bool canSeek() const { return inp->canSeek(); }
    size_t getPosition() const { return inp->getPosition(); }
    // The count says how many values of the open container are to be read a second time.
    void setPosition(size_t position, int32_t rereadCount = 0);
    void increaseStackCount(int32_t n) { stack.increaseCount(n); }

    // Fingerprints are only available if the input is a FingerprintingInput.
    bool isFingerprintingEnabled() const { return fin && fin->isFingerprintingEnabled(); }
    void enableFingerprinting(bool flag);
    const Kelvane::CommonSdk::Fingerprint *getFingerprint() const { return fin ? &fin->getFingerprint() : nullptr; }
    int64_t getFingerprintLong() const { return fin ? fin->getFingerprintLong() : JXformHeader::ABSENT; }

private:
    template <typename T>
    T consumed(T number) {
        inp->advance();
        return number;
    }
    // Reads the number that follows if the code is one of the layout's markers; otherwise returns nullopt.
    std::optional<int32_t> readUnfolded(const FoldedNumber &layout, uint8_t code);
    void copyOne(msgpack::Output &output);
    void copyBytes(msgpack::Output &output, size_t count);

    msgpack::FingerprintingInput *const fin;
};

}
