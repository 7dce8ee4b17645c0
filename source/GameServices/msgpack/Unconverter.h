#pragma once

#include "GameServices/msgpack/Format.h"
#include "GameServices/msgpack/Packer.h"

namespace gs::msgpack {

// A packer that builds a tree of what it is given. Numbers keep their kind, and bytes become text.
class Unconverter final : public AbstractPacker {
public:
    bool hasResult() const { return resultValid; }
    const Value &getResult() const { return result; }
    void resetResult();

    using Packer::write;
    Packer &write(const Value &value) override;
    Packer &writeNil() override { return write(Value()); }
    Packer &writeArrayBegin(int32_t size) override;
    Packer &writeArrayEnd(bool check = true) override;
    Packer &writeMapBegin(int32_t size) override;
    // Throws a CastError for a key that is not a text, and a DuplicateKeyError for a repeated key.
    Packer &writeMapEnd(bool check = true) override;

private:
    void writeBoolean(bool value) override { write(Value(value)); }
    void writeByte(int8_t value) override { write(Value(value)); }
    void writeUByte(uint8_t value) override { write(Value(value)); }
    void writeShort(int16_t value) override { write(Value(value)); }
    void writeUShort(uint16_t value) override { write(Value(value)); }
    void writeInt(int32_t value) override { write(Value(value)); }
    void writeUInt(uint32_t value) override { write(Value(value)); }
    void writeLong(int64_t value) override { write(Value(value)); }
    void writeULong(uint64_t value) override { write(Value(value)); }
    void writeFloat(float value) override { write(Value(value)); }
    void writeDouble(double value) override { write(Value(value)); }
    void writeByteArray(ByteView bytes) override { write(Value(ToValidUtf8(bytes.Text()))); }
    void writeString(std::string_view text) override { write(Value(text)); }

    List takeValues(ContainerStack::Type type, bool check);

    // What each open container has been given so far, the innermost last.
    std::vector<List> values;
    Value result;
    bool resultValid = false;
};

}
