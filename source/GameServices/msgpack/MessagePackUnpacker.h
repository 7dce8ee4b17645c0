#pragma once

#include "GameServices/msgpack/ContainerStack.h"
#include "GameServices/msgpack/Input.h"
#include "GameServices/msgpack/Unpacker.h"

namespace gs::msgpack {

// Reads MessagePack. Texts and binary data aren't told apart, and extension types throw a FormatError. If the input
// ends inside a value, the same read can be repeated once more data has arrived.
class MessagePackUnpacker : public AbstractUnpacker {
public:
    explicit MessagePackUnpacker(Stream &stream, MessagePack *msgpack = nullptr)
        : MessagePackUnpacker(std::make_unique<StreamInput>(stream), msgpack) {}
    explicit MessagePackUnpacker(std::unique_ptr<Input> inp, MessagePack *msgpack = nullptr)
        : AbstractUnpacker(msgpack), inp(std::move(inp)) {}

    int32_t readArrayBegin() final;
    void readArrayEnd(bool check = false) final;
    int32_t readMapBegin() final;
    void readMapEnd(bool check = false) final;

    void readNil() final;
    bool tryReadNil() final;
    bool trySkipNil() final { return stack.isExhausted() || tryReadNil(); }
    bool readBoolean() final;
    int8_t readByte() final;
    uint8_t readUByte() final;
    int16_t readShort() final;
    uint16_t readUShort() final;
    int32_t readInt() final;
    uint32_t readUInt() final;
    int64_t readLong() final;
    uint64_t readULong() final;
    float readFloat() final;
    double readDouble() final;
    Bytes readByteArray() final;
    std::string_view readStringView() final;

    using Unpacker::readValue;
    void readValue(Unconverter &builder) final;
    std::optional<Value> tryReadTree() final;
    void skip() final;
    ValueType getNextType() final { return formOfHead().type; }

    int64_t getReadByteCount() const final { return inp->getReadByteCount(); }
    void resetReadByteCount() final { inp->resetReadByteCount(); }
    // Forgets the open containers and a value that was begun.
    void reset();
    void close() final { inp->close(); }

protected:
    static constexpr uint8_t REQUIRE_TO_READ_HEAD = head::unused;

    uint8_t getHeadByte() {
        if (headByte == REQUIRE_TO_READ_HEAD)
            headByte = uint8_t(inp->readByte());
        return headByte;
    }
    const Form &formOfHead() {
        const Form &form = forms[getHeadByte()];
        if (!form.isValid) [[unlikely]]
            failInvalid(headByte);
        return form;
    }
    // Returns the size of the next raw, array or map, without consuming the form.width bytes that hold it:
    // inp->advance() does that.
    int32_t getSize(const Form &form) { return form.width == 0 ? form.size : getSizeNumber(form); }
    void finishValue() {
        headByte = REQUIRE_TO_READ_HEAD;
        stack.reduceCount();
    }
    void forgetValue();

    const std::unique_ptr<Input> inp;
    ModifiableUnpackerStack stack;
    // The type byte of the next value, once it has been read.
    uint8_t headByte = REQUIRE_TO_READ_HEAD;

private:
    template <typename Receiver>
    auto readAs();
    template <typename Narrow, typename Receiver>
    Narrow readNarrow(const char *name);
    // Reads one value; of an array or map only the beginning.
    template <typename Receiver>
    void readOne(Receiver &receiver);
    template <typename Receiver>
    void readScalar(Receiver &receiver);
    template <typename Receiver>
    void readRaw(Receiver &receiver, const Form &form);
    void fillRaw();
    int32_t getSizeNumber(const Form &form);
    void skipRest(const char *name, bool isOfType, bool check);
    [[noreturn]] static void failInvalid(uint8_t byte);

    // The text or byte array that is being read: its announced size, and a copy of its bytes, of which rawFilled have
    // arrived.
    std::optional<size_t> rawSize;
    Bytes raw;
    size_t rawFilled = 0;
    // Whether tryReadTree may try to read a whole value at once. False after a failure, until reset(): otherwise
    // damaged data would be read again at each of its levels.
    bool triesTrees = true;
};

// Reads from an array of bytes, or from a part of it. The array must outlive this object.
class MessagePackBufferUnpacker final : public MessagePackUnpacker, public BufferUnpacker {
public:
    explicit MessagePackBufferUnpacker(ByteView bytes, MessagePack *msgpack = nullptr)
        : MessagePackUnpacker(std::make_unique<ByteArrayInput>(bytes), msgpack) {}
    MessagePackBufferUnpacker(ByteView bytes, size_t offset, size_t count, MessagePack *msgpack = nullptr)
        : MessagePackUnpacker(std::make_unique<ByteArrayInput>(bytes, offset, count), msgpack) {}

    size_t getBufferSize() const override { return static_cast<const ByteArrayInput &>(*inp).getSize(); }
    void clear() override {
        static_cast<ByteArrayInput &>(*inp).clear();
        reset();
    }
};

}
