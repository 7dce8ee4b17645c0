#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Value.h"
#include "GameServices/msgpack/Format.h"
#include "GameServices/msgpack/MessagePackException.h"

namespace gs::msgpack {

class MessagePack;
class Unconverter;
struct Slot;
template <typename T>
class Template;

// Returns values one after the other. Reading a value as the wrong type throws a MessagePackException, and leaves the
// value to be read again.
class Unpacker {
public:
    virtual ~Unpacker() = default;

    // Reads a value with the given Template, or with the one for the target's type. A nil gives the empty value. To
    // call these functions, include MessagePack.h.
    template <typename T>
    T read(T to);
    template <typename T>
    T read(const Template<void> &tmpl);
    template <typename T>
    T read(T to, const Template<void> &tmpl);
    virtual void readInto(const Slot &to, const Template<void> *tmpl) = 0;

    // Begins an array, and returns its size. At readArrayEnd, values that are left are skipped; with `check` they throw
    // a MessagePackException.
    virtual int32_t readArrayBegin() = 0;
    virtual void readArrayEnd(bool check = false) = 0;
    virtual int32_t readMapBegin() = 0;
    virtual void readMapEnd(bool check = false) = 0;

    virtual void readNil() = 0;
    virtual bool tryReadNil() = 0;
    // Skips a nil. Also returns true at the end of a container, since values that are missing there read as nil.
    virtual bool trySkipNil() = 0;
    virtual bool readBoolean() = 0;
    virtual int8_t readByte() = 0;
    virtual uint8_t readUByte() = 0;
    virtual int16_t readShort() = 0;
    virtual uint16_t readUShort() = 0;
    virtual int32_t readInt() = 0;
    virtual uint32_t readUInt() = 0;
    virtual int64_t readLong() = 0;
    virtual uint64_t readULong() = 0;
    virtual float readFloat() = 0;
    virtual double readDouble() = 0;
    virtual Bytes readByteArray() = 0;
    std::string readString() { return std::string(readStringView()); }
    // The text is valid until the next call.
    virtual std::string_view readStringView() = 0;

    // The next value as a tree, whatever it is.
    Value readValue();
    virtual void readValue(Unconverter &builder) = 0;
    // For JSONValueTemplate: reads the next value in one go. Returns nullopt if that is not possible; the value can
    // then be read in the usual way.
    virtual std::optional<Value> tryReadTree() { return std::nullopt; }
    virtual void skip() = 0;
    virtual ValueType getNextType() = 0;

    virtual int64_t getReadByteCount() const = 0;
    virtual void resetReadByteCount() = 0;
    // A size at or above the limit throws a SizeLimitException. Sizes that fit into the type byte always pass.
    virtual void setRawSizeLimit(int32_t size) = 0;
    virtual void setArraySizeLimit(int32_t size) = 0;
    virtual void setMapSizeLimit(int32_t size) = 0;
    virtual void close() = 0;
};

// An unpacker with size limits. Takes its templates from a MessagePack: the process-wide one, unless it is given
// another.
class AbstractUnpacker : public Unpacker {
public:
    void readInto(const Slot &to, const Template<void> *tmpl) override;

    void setRawSizeLimit(int32_t size) override { rawSizeLimit = std::max(size, 32); }
    void setArraySizeLimit(int32_t size) override { arraySizeLimit = std::max(size, 16); }
    void setMapSizeLimit(int32_t size) override { mapSizeLimit = std::max(size, 16); }

protected:
    explicit AbstractUnpacker(MessagePack *msgpack) : msgpack(msgpack) {}

    void checkSize(ValueType type, int32_t size) const;

    int32_t rawSizeLimit = 0x8000000;
    int32_t arraySizeLimit = 0x400000;
    int32_t mapSizeLimit = 0x200000;

private:
    MessagePack *msgpack;
};

// The additional functions of unpackers that read from memory.
class BufferUnpacker {
public:
    virtual size_t getBufferSize() const = 0;
    // Goes back to the start of the bytes.
    virtual void clear() = 0;

protected:
    ~BufferUnpacker() = default;
};

}
