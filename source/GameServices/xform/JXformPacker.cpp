#include "GameServices/xform/JXformPacker.h"

#include "GameServices/msgpack/MessagePack.h"
#include "GameServices/xform/JXformLayout.h"
#include "GameServices/xform/JXformUnpacker.h"

namespace gs::xform {

size_t JXformPacker::writeHeader(const JXformHeader &header) {
    outp->write(JXformHeader::MAGIC);
    outp->writeByte(header.major);
    outp->writeByteAndShort(header.minor, int16_t(header.flags));
    for (const int64_t fingerprint : {header.xformFP, header.baseFP, header.outputFP})
        if (fingerprint != JXformHeader::ABSENT)
            outp->writeLong(fingerprint);
    return header.getSize();
}

void JXformPacker::writeNodeHeader(bool isObject, int32_t sizeAdjustment) {
    if (isObject)
        writeFolded(objectAdjustment, sizeAdjustment, sizeAdjustment);
    else
        writeFolded(arrayAdjustment, sizeAdjustment, 0x80 | (sizeAdjustment & 0x3F));
}

void JXformPacker::writeObjectOpcode(bool isLast, JXformOpType opType, std::string_view key) {
    if (key.empty())
        throw ArgumentError("key is blank");
    const std::string bytes = msgpack::ToValidUtf8(key);
    const auto length = int32_t(bytes.size());
    writeFolded(keyLength, length, length - 1, (isLast ? endBit : 0) | (int(opType) & 3) << 5);
    outp->write(bytes);
}

void JXformPacker::writeArrayOpcode(bool isLast, JXformOpType opType, int32_t index) {
    writeFolded(arrayIndex, index, index, (isLast ? endBit : 0) | (int(opType) & 7) << 4);
}

void JXformPacker::writeFolded(const FoldedNumber &layout, int32_t number, int whenFolded, int highBits) {
    if (layout.isFolded(number))
        return outp->writeByte(uint8_t(highBits | whenFolded));
    const size_t width = FoldedNumber::widthIndex(number);
    const auto first = uint8_t(highBits | layout.markers[width]);
    if (width == 0)
        outp->writeByteAndByte(first, int8_t(number));
    else if (width == 1)
        outp->writeByteAndShort(first, int16_t(number));
    else
        outp->writeByteAndInt(first, number);
}

void JXformPacker::append(ByteView bytes) {
    outp->write(bytes);
    stack.reduceCount();
}

void JXformPacker::appendFrom(JXformUnpacker &src) {
    src.copyRaw(*this);
    stack.reduceCount();
}

void JXformPacker::writeField(std::string_view key, const msgpack::Slot &value) {
    msgpack::MessagePack::globalMessagePack().writeFrom(write(key), value, nullptr);
}

void JXformPacker::appendField(std::string_view key, ByteView bytes) {
    write(key);
    append(bytes);
}

void JXformPacker::enableFingerprinting(bool flag) {
    if (fout)
        fout->enableFingerprinting(flag);
}

JXformBufferPacker::JXformBufferPacker(bool computeFingerprint, std::shared_ptr<MemoryStream> stream)
    : InMemory(stream, computeFingerprint ? std::make_shared<msgpack::FingerprintingStreamOutput>(*stream)
                                          : std::make_shared<msgpack::StreamOutput>(*stream)) {}

Bytes JXformBufferPacker::packBytes(const msgpack::Slot &value) {
    clear();
    msgpack::MessagePack::globalMessagePack().writeFrom(*this, value, nullptr);
    return toByteArray();
}

Bytes JXformBufferPacker::packBytesFrom(JXformUnpacker &src) {
    clear();
    appendFrom(src);
    return toByteArray();
}

}
