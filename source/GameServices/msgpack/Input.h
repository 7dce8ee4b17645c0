#pragma once

#include "CommonSdk/Data/Fingerprint.h"
#include "Foundation/Streams.h"
#include "GameServices/msgpack/Format.h"

namespace gs::msgpack {

// Receives a view of bytes, without a copy.
class BufferReferer {
public:
    virtual void refer(ByteView bytes) = 0;

protected:
    ~BufferReferer() = default;
};

// Where an unpacker's bytes come from. Throws an EndOfStreamError if they end too early.
class Input {
public:
    Input() = default;
    Input(const Input &) = delete;
    Input &operator=(const Input &) = delete;
    virtual ~Input() = default;

    // Fills the target completely.
    void read(std::span<uint8_t> target);
    // Reads at least one byte, and as many as are available at once.
    size_t readSome(std::span<uint8_t> target);
    int8_t readByte() {
        const int8_t byte = getByte();
        advance();
        return byte;
    }
    // Hands out the next bytes in place and consumes them, if they are all at hand.
    template <typename Referer = BufferReferer>
    bool tryRefer(Referer &referer, size_t size) {
        if (size > size_t(end - next) || tap)
            return false;
        referer.refer(ByteView(next, size));
        consume(size);
        return true;
    }

    // The bytes that can be looked at in place; skipAtHand() consumes some of them.
    ByteView atHand() const { return ByteView(next, size_t(end - next)); }
    void skipAtHand(size_t count) { consume(count); }

    // The get functions return the next number, most significant byte first, without consuming it: advance() does that.
    int8_t getByte() { return get<int8_t>(); }
    int16_t getShort() { return get<int16_t>(); }
    int32_t getInt() { return get<int32_t>(); }
    int64_t getLong() { return get<int64_t>(); }
    float getFloat() { return std::bit_cast<float>(getInt()); }
    double getDouble() { return std::bit_cast<double>(getLong()); }
    void advance() { consume(filled); }

    int64_t getReadByteCount() const { return readByteCount; }
    void resetReadByteCount() { readByteCount = 0; }

    virtual bool canSeek() const = 0;
    virtual size_t getPosition() const = 0;
    void setPosition(size_t position);
    virtual void close() {}

protected:
    // Makes at least `count` bytes available at `next`. `count` is 8 at the most.
    virtual void gather(size_t count) = 0;
    // Reads the bytes after the buffered ones. Returns 0 if there are none.
    virtual size_t fetch(std::span<uint8_t> target) = 0;
    virtual void seek(size_t position) = 0;

    // The bytes at hand.
    const uint8_t *next = nullptr;
    const uint8_t *end = nullptr;
    // While this is set, it gets every byte that is consumed.
    Kelvane::CommonSdk::Fingerprint *tap = nullptr;

private:
    template <typename T>
    T get() {
        if (size_t(end - next) < sizeof(T)) [[unlikely]]
            gather(sizeof(T));
        filled = sizeof(T);
        T number;
        std::memcpy(&number, next, sizeof number);
        return Swapped(number);
    }
    void consume(size_t count) {
        if (tap) [[unlikely]]
            tap->PushBytes(ByteView(next, count));
        next += count;
        filled = 0;
        readByteCount += int64_t(count);
    }

    size_t filled = 0;
    int64_t readByteCount = 0;
};

// Reads from a stream, which it does not own, and never a byte more than it is asked for.
class StreamInput : public Input {
public:
    explicit StreamInput(Stream &ins) : ins(ins) { next = end = swizzleBuffer.data(); }

    bool canSeek() const override { return ins.CanSeek(); }
    size_t getPosition() const override;
    void close() override { ins.Close(); }

private:
    void gather(size_t count) override;
    size_t fetch(std::span<uint8_t> target) override { return ins.Read(target); }
    void seek(size_t position) override;
    void requireSeeking(const char *operation) const;

    Stream &ins;
    std::array<uint8_t, 8> swizzleBuffer{};
};

// Reads from an array of bytes, or from a slice of it. The array must outlive this object. Positions count from the
// start of the slice.
class ByteArrayInput : public Input {
public:
    explicit ByteArrayInput(ByteView array) : ByteArrayInput(array, 0, array.size()) {}
    ByteArrayInput(ByteView array, size_t offset, size_t count);

    // The size of the whole array, not of the slice.
    size_t getSize() const { return array.size(); }
    void clear() { setPosition(0); }

    bool canSeek() const override { return true; }
    size_t getPosition() const override { return size_t(next - slice.data()); }

private:
    void gather(size_t) override { throw EndOfStreamError(); }
    size_t fetch(std::span<uint8_t>) override { return 0; }
    void seek(size_t position) override;

    ByteView array;
    ByteView slice;
};

}
