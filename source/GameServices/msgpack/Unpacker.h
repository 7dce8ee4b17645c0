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

// Hands out values one after the other. One that is asked for as what it is not is a MessagePackException, and stays
// the next value.
class Unpacker {
public:
    virtual ~Unpacker() = default;

    // Through the template of the target's type, or the one given. A nil gives the empty value. For these, include
    // MessagePack.h.
    template <typename T>
    T read(T to);
    template <typename T>
    T read(const Template<void> &tmpl);
    template <typename T>
    T read(T to, const Template<void> &tmpl);
    virtual void readInto(const Slot &to, const Template<void> *tmpl) = 0;

    // Values that are left at the end are skipped, or a MessagePackException with the check.
    virtual int32_t readArrayBegin() = 0;
    virtual void readArrayEnd(bool check = false) = 0;
    virtual int32_t readMapBegin() = 0;
    virtual void readMapEnd(bool check = false) = 0;

    virtual void readNil() = 0;
    virtual bool tryReadNil() = 0;
    // Also true at the end of a container: what is missing there reads as nil.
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
    // Good until the next call.
    virtual std::string_view readStringView() = 0;

    // The next value as a tree, whatever it is.
    Value readValue();
    virtual void readValue(Unconverter &builder) = 0;
    // For JSONValueTemplate: the next value in one go, where that can be done. Otherwise it stays the next value.
    virtual std::optional<Value> tryReadTree() { return std::nullopt; }
    virtual void skip() = 0;
    virtual ValueType getNextType() = 0;

    virtual int64_t getReadByteCount() const = 0;
    virtual void resetReadByteCount() = 0;
    // Sizes from the limit on are a SizeLimitException. The short forms always pass.
    virtual void setRawSizeLimit(int32_t size) = 0;
    virtual void setArraySizeLimit(int32_t size) = 0;
    virtual void setMapSizeLimit(int32_t size) = 0;
    virtual void close() = 0;
};

// An unpacker that has limits, and finds its templates in a facade: the process-wide one, unless it is given another.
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

// An unpacker of bytes in memory.
class BufferUnpacker {
public:
    virtual size_t getBufferSize() const = 0;
    // Back to the start.
    virtual void clear() = 0;

protected:
    ~BufferUnpacker() = default;
};

}
