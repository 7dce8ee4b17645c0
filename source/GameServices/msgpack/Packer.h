#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Value.h"
#include "GameServices/msgpack/ContainerStack.h"
#include "GameServices/msgpack/MessagePackException.h"

namespace gs::msgpack {

// Writes values one after the other. An array or map is begun with its size, filled, and ended:
//
//     packer.writeMapBegin(1).write("lives").write(5).writeMapEnd();
class Packer {
public:
    virtual ~Packer() = default;

    Packer &write(bool value) { return writeBoolean(value), *this; }
    Packer &write(int8_t value) { return writeByte(value), *this; }
    Packer &write(uint8_t value) { return writeUByte(value), *this; }
    Packer &write(int16_t value) { return writeShort(value), *this; }
    Packer &write(uint16_t value) { return writeUShort(value), *this; }
    Packer &write(int32_t value) { return writeInt(value), *this; }
    Packer &write(uint32_t value) { return writeUInt(value), *this; }
    Packer &write(int64_t value) { return writeLong(value), *this; }
    Packer &write(uint64_t value) { return writeULong(value), *this; }
    Packer &write(float value) { return writeFloat(value), *this; }
    Packer &write(double value) { return writeDouble(value), *this; }
    Packer &write(ByteView bytes) { return writeByteArray(bytes), *this; }
    Packer &write(const Bytes &bytes) { return write(ByteView(bytes)); }
    Packer &write(std::string_view text) { return writeString(text), *this; }
    Packer &write(const std::string &text) { return write(std::string_view(text)); }
    Packer &write(const char *text) { return text ? write(std::string_view(text)) : writeNil(); }
    template <typename T>
    Packer &write(const std::optional<T> &value) {
        return value ? write(*value) : writeNil();
    }
    // Only for packers that build trees. To write a tree or an object as bytes, use MessagePack::write.
    virtual Packer &write(const Value &value) = 0;
    virtual Packer &writeNil() = 0;

    // Begins an array. If values are missing at writeArrayEnd, that call throws a MessagePackException; without
    // `check`, it writes nils for them.
    virtual Packer &writeArrayBegin(int32_t size) = 0;
    virtual Packer &writeArrayEnd(bool check = true) = 0;
    virtual Packer &writeMapBegin(int32_t size) = 0;
    virtual Packer &writeMapEnd(bool check = true) = 0;

    virtual void flush() {}
    virtual void close() {}

protected:
    virtual void writeBoolean(bool value) = 0;
    virtual void writeByte(int8_t value) = 0;
    virtual void writeUByte(uint8_t value) = 0;
    virtual void writeShort(int16_t value) = 0;
    virtual void writeUShort(uint16_t value) = 0;
    virtual void writeInt(int32_t value) = 0;
    virtual void writeUInt(uint32_t value) = 0;
    virtual void writeLong(int64_t value) = 0;
    virtual void writeULong(uint64_t value) = 0;
    virtual void writeFloat(float value) = 0;
    virtual void writeDouble(double value) = 0;
    virtual void writeByteArray(ByteView bytes) = 0;
    virtual void writeString(std::string_view text) = 0;
};

// A packer that keeps count of its open containers.
class AbstractPacker : public Packer {
protected:
    // Ends the innermost container, which must be of that type.
    void endContainer(ContainerStack::Type type, bool check) {
        const bool isOfType = type == ContainerStack::TYPE_ARRAY ? stack.topIsArray() : stack.topIsMap();
        if (!isOfType || stack.getTopCount() > 0) [[unlikely]]
            fillContainer(type, isOfType, check);
        stack.pop();
    }
    // Returns more text for the error message if values are missing at the end of a container.
    virtual std::string describeMissing(int64_t count) const { return {}; }

    PackerStack stack;

private:
    void fillContainer(ContainerStack::Type type, bool isOfType, bool check);
};

// A packer that collects its bytes in memory.
class BufferPacker {
public:
    virtual size_t getBufferSize() = 0;
    virtual Bytes toByteArray() = 0;
    // Forgets the bytes and the open containers.
    virtual void clear() = 0;

protected:
    ~BufferPacker() = default;
};

}
