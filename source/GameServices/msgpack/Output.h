#pragma once

#include "Foundation/Streams.h"
#include "GameServices/msgpack/Format.h"

namespace gs::msgpack {

// Where a packer's bytes go. Numbers are written with their most significant byte first.
class Output {
public:
    Output() = default;
    Output(const Output &) = delete;
    Output &operator=(const Output &) = delete;
    virtual ~Output() = default;

    [[gnu::always_inline]] void write(ByteView bytes) {
        if (bytes.size() < size_t(end - next)) [[likely]]
            copyShort(bytes.data(), bytes.size(), std::exchange(next, next + bytes.size()));
        else
            overflow(bytes);
    }
    void writeByte(uint8_t v) { writeNumber(v); }
    void writeShort(int16_t v) { writeNumber(v); }
    void writeInt(int32_t v) { writeNumber(v); }
    void writeLong(int64_t v) { writeNumber(v); }
    void writeFloat(float v) { writeNumber(v); }
    void writeDouble(double v) { writeNumber(v); }
    // Each of the following functions writes a type byte and the number after it.
    void writeByteAndByte(uint8_t b, int8_t v) { writeByteAnd(b, v); }
    void writeByteAndShort(uint8_t b, int16_t v) { writeByteAnd(b, v); }
    void writeByteAndInt(uint8_t b, int32_t v) { writeByteAnd(b, v); }
    void writeByteAndLong(uint8_t b, int64_t v) { writeByteAnd(b, v); }
    void writeByteAndFloat(uint8_t b, float v) { writeByteAnd(b, std::bit_cast<int32_t>(v)); }
    void writeByteAndDouble(uint8_t b, double v) { writeByteAnd(b, std::bit_cast<int64_t>(v)); }

    virtual void flush() = 0;
    virtual void close() = 0;

protected:
    // Writes bytes that don't fit between `next` and `end`. For an output without a buffer, these are all bytes.
    virtual void overflow(ByteView bytes) = 0;

    uint8_t *next = nullptr;
    uint8_t *end = nullptr;

private:
    // Most writes are a few bytes. For those, two copies that overlap are faster than a function call.
    [[gnu::always_inline]] static void copyShort(const uint8_t *from, size_t size, uint8_t *to) {
        const auto moveBoth = [&](size_t width) {
            std::memcpy(to, from, width);
            std::memcpy(to + size - width, from + size - width, width);
        };
        if (size > 16)
            std::memcpy(to, from, size);
        else if (size >= 8)
            moveBoth(8);
        else if (size >= 4)
            moveBoth(4);
        else if (size >= 2)
            moveBoth(2);
        else if (size == 1)
            *to = *from;
    }
    template <typename T>
    void writeNumber(T number) {
        auto bytes = std::bit_cast<std::array<uint8_t, sizeof(T)>>(number);
        std::ranges::reverse(bytes);
        write(bytes);
    }
    template <typename T>
    void writeByteAnd(uint8_t type, T number) {
        std::array<uint8_t, 1 + sizeof(T)> bytes{type};
        number = Swapped(number);
        std::memcpy(&bytes[1], &number, sizeof number);
        write(bytes);
    }
};

// Writes to a stream, which it does not own.
class StreamOutput : public Output {
public:
    // With Block, bytes are collected, and the owner must call drain() before anybody looks at the stream.
    enum class Buffering { None, Block };

    explicit StreamOutput(Stream &outs, Buffering buffering = Buffering::None);

    // Writes the buffered bytes to the stream, without flushing it.
    void drain();
    void flush() override;
    void close() override;

protected:
    void overflow(ByteView bytes) override;

private:
    Stream &outs;
    Bytes block;
};

}
