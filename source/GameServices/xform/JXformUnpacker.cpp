#include "GameServices/xform/JXformUnpacker.h"

#include "GameServices/xform/JXformLayout.h"
#include "GameServices/xform/JXformPacker.h"

namespace gs::xform {

template <typename Plain, typename Source>
static std::unique_ptr<msgpack::Input> MakeInput(Source &source, bool computeFingerprint) {
    if (computeFingerprint)
        return std::make_unique<msgpack::FingerprintingInputOf<Plain>>(source);
    return std::make_unique<Plain>(source);
}

JXformUnpacker::JXformUnpacker(Stream &stream, bool computeFingerprint)
    : JXformUnpacker(MakeInput<msgpack::StreamInput>(stream, computeFingerprint)) {}

JXformUnpacker::JXformUnpacker(ByteView bytes, bool computeFingerprint)
    : JXformUnpacker(MakeInput<msgpack::ByteArrayInput>(bytes, computeFingerprint)) {}

JXformHeader JXformUnpacker::readHeader() {
    for (const char letter : JXformHeader::MAGIC)
        if (readRawByte() != letter)
            throw JXformFormatException("JXFM magic number not found");
    JXformHeader header;
    header.major = uint8_t(readRawByte());
    header.minor = uint8_t(readRawByte());
    header.flags = uint16_t(readRawShort());
    if (header.flags & JXformHeader::XformFP)
        header.xformFP = readRawLong();
    if (header.flags & JXformHeader::BaseFP)
        header.baseFP = readRawLong();
    if (header.flags & JXformHeader::OutputFP)
        header.outputFP = readRawLong();
    return header;
}

JXformNodeHeader JXformUnpacker::readNodeHeader() {
    const auto first = uint8_t(readRawByte());
    if (objectAdjustment.isFolded(int8_t(first)))
        return {true, int8_t(first)};
    if ((first & 0xC0) == 0x80)
        return {false, (first & 0x1F) - (first & 0x20)};
    if (const std::optional<int32_t> adjustment = readUnfolded(objectAdjustment, first))
        return {true, *adjustment};
    return {false, readUnfolded(arrayAdjustment, first).value_or(0)};
}

JXformObjectOpcode JXformUnpacker::readObjectOpcode() {
    const auto first = uint8_t(readRawByte());
    const int32_t length = readUnfolded(keyLength, first & 0x1F).value_or((first & 0x1F) + 1);
    checkSize(msgpack::ValueType::RAW, length);
    std::string key;
    while (key.size() < size_t(length))
        key += char(readRawByte());
    msgpack::RequireUtf8(key);
    return {bool(first & endBit), JXformOpType(first >> 5 & 3), std::move(key)};
}

JXformArrayOpcode JXformUnpacker::readArrayOpcode() {
    const auto first = uint8_t(readRawByte());
    return {bool(first & endBit), JXformOpType(first >> 4 & 7),
            readUnfolded(arrayIndex, first & 0x0F).value_or(first & 0x0F)};
}

std::optional<int32_t> JXformUnpacker::readUnfolded(const FoldedNumber &layout, uint8_t code) {
    if (code == layout.markers[0])
        return readRawByte();
    if (code == layout.markers[1])
        return readRawShort();
    if (code == layout.markers[2])
        return readRawInt();
    return std::nullopt;
}

inline void JXformUnpacker::copyBytes(msgpack::Output &output, size_t count) {
    struct {
        void refer(ByteView bytes) { output.write(bytes); }
        msgpack::Output &output;
    } inPlace{output};
    if (inp->tryRefer(inPlace, count))
        return;
    std::array<uint8_t, 1024> block;
    while (count > 0) {
        const size_t arrived = inp->readSome(std::span(block.data(), std::min(count, block.size())));
        output.write(ByteView(block.data(), arrived));
        count -= arrived;
    }
}

// Copies one value; of an array or map only the type and size, without the items.
inline void JXformUnpacker::copyOne(msgpack::Output &output) {
    using enum msgpack::ValueType;
    const msgpack::Form &form = formOfHead();
    output.writeByte(headByte);
    const int32_t size = form.type == RAW || form.type == ARRAY || form.type == MAP ? getSize(form) : 0;
    if (const size_t count = form.width + size_t(form.type == RAW ? size : 0))
        copyBytes(output, count);
    finishValue();
    if (form.type == ARRAY)
        stack.pushArray(size);
    else if (form.type == MAP)
        stack.pushMap(size);
}

void JXformUnpacker::copyRaw(JXformPacker &outp) {
    stack.checkCount();
    const int depth = stack.getDepth();
    do {
        copyOne(outp.output());
        while (stack.getTopCount() <= 0 && stack.getDepth() > depth)
            stack.pop();
    } while (stack.getDepth() > depth);
}

void JXformUnpacker::setPosition(size_t position, int32_t rereadCount) {
    inp->setPosition(position);
    forgetValue();
    increaseStackCount(rereadCount);
}

void JXformUnpacker::enableFingerprinting(bool flag) {
    if (fin)
        fin->enableFingerprinting(flag);
}

}
