/*
 * Encodes values as MessagePack and hands the bytes to an Output, while a stack tracks how many
 * values each open container still expects. A written value takes one off the count of the
 * container around it. An array or map does so at its beginning, then opens a level of its own
 * that the matching end call closes. The narrower integer writers of the class end in writeLong or
 * writeULong here.
 */
#include "GameServices/msgpack/MessagePackPacker.h"

#include "Foundation/Numbers.h"

namespace gs::msgpack {

Packer &MessagePackPacker::write(const Value &) {
    throw NotImplementedError("MessagePackPacker.write(Object) not implemented");
}

Packer &MessagePackPacker::writeNil() {
    outp->writeByte(head::nil);
    stack.reduceCount();
    return *this;
}

Packer &MessagePackPacker::writeArrayBegin(int32_t size) {
    writeSize(head::fixArray, 16, head::array16, size);
    // The array counts as one value of the container around it, so the count goes down before
    // pushArray makes the new array the innermost level.
    stack.reduceCount();
    stack.pushArray(size);
    return *this;
}

Packer &MessagePackPacker::writeArrayEnd(bool check) {
    endContainer(ContainerStack::TYPE_ARRAY, check);
    return *this;
}

Packer &MessagePackPacker::writeMapBegin(int32_t size) {
    writeSize(head::fixMap, 16, head::map16, size);
    stack.reduceCount();
    stack.pushMap(size);
    return *this;
}

Packer &MessagePackPacker::writeMapEnd(bool check) {
    endContainer(ContainerStack::TYPE_MAP, check);
    return *this;
}

void MessagePackPacker::writeBoolean(bool value) {
    outp->writeByte(value ? head::yes : head::no);
    stack.reduceCount();
}

[[gnu::flatten]] void MessagePackPacker::writeLong(int64_t value) {
    // writeULong lowers the count itself, so this path returns at once. From -32 to -1 the low
    // byte is the whole value: -32 is 0xe0, while -33 needs the int8 head and a second byte.
    if (value >= 0)
        return writeULong(uint64_t(value));
    if (value >= -32)
        outp->writeByte(uint8_t(value));
    else if (value >= INT8_MIN)
        outp->writeByteAndByte(head::int8, int8_t(value));
    else if (value >= INT16_MIN)
        outp->writeByteAndShort(head::int16, int16_t(value));
    else if (value >= INT32_MIN)
        outp->writeByteAndInt(head::int32, int32_t(value));
    else
        outp->writeByteAndLong(head::int64, value);
    stack.reduceCount();
}

void MessagePackPacker::writeULong(uint64_t value) {
    // The casts to signed types keep the bits: 200 goes out as the uint8 head and 0xc8.
    if (value <= INT8_MAX)
        outp->writeByte(uint8_t(value));
    else if (value <= UINT8_MAX)
        outp->writeByteAndByte(head::uint8, int8_t(value));
    else if (value <= UINT16_MAX)
        outp->writeByteAndShort(head::uint16, int16_t(value));
    else if (value <= UINT32_MAX)
        outp->writeByteAndInt(head::uint32, int32_t(value));
    else
        outp->writeByteAndLong(head::uint64, int64_t(value));
    stack.reduceCount();
}

void MessagePackPacker::writeFloat(float value) {
    outp->writeByteAndFloat(head::float32, value);
    stack.reduceCount();
}

void MessagePackPacker::writeDouble(double value) {
    outp->writeByteAndDouble(head::float64, value);
    stack.reduceCount();
}

void MessagePackPacker::writeByteArray(ByteView bytes) {
    writeSize(head::fixRaw, 32, head::raw16, Checked<int32_t>(bytes.size()));
    outp->write(bytes);
    stack.reduceCount();
}

[[gnu::flatten]] void MessagePackPacker::writeString(std::string_view text) {
    if (IsAscii(text)) [[likely]]
        writeByteArray(text);
    else
        writeByteArray(ToValidUtf8(text));
}

std::string MessagePackPacker::describeMissing(int64_t count) const { return ": " + std::to_string(count); }

// The type byte of the 32-bit form is that of the 16-bit form plus 1.
inline void MessagePackPacker::writeSize(uint8_t shortForm, int32_t shortLimit, uint8_t form16, int32_t size) {
    // An array of 15 takes one byte, 0x9f; one of 16 takes array16 and two bytes; from 65536 on,
    // the size takes four.
    if (size >= 0 && size < shortLimit) [[likely]]
        outp->writeByte(uint8_t(shortForm | size));
    else if (size < 0)
        throw MessagePackException("A container cannot have a negative size");
    else if (size <= UINT16_MAX)
        outp->writeByteAndShort(form16, int16_t(size));
    else
        outp->writeByteAndInt(uint8_t(form16 + 1), size);
}

}
