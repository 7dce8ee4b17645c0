#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Errors.h"

#include <algorithm>
#include <bit>
#include <concepts>
#include <utility>

namespace Foundation {

template <typename T>
concept StreamNumber = (std::integral<T> && !std::same_as<T, bool>) || std::floating_point<T>;

// Thrown if a stream ends inside what is being read.
class EndOfStreamError : public FormatError {
public:
    EndOfStreamError() : FormatError("The stream ended too early") {}
};

// Bytes that are read and written one after the other. What a kind of stream cannot do (write, tell its length, jump)
// is an InvalidOperationError.
class Stream {
public:
    virtual ~Stream() = default;

    virtual bool CanRead() const { return true; }
    virtual bool CanWrite() const { return false; }
    virtual bool CanSeek() const { return false; }

    // Fills the target from its beginning and returns how many bytes came; 0 only at the end of the stream.
    virtual size_t Read(std::span<uint8_t> target) = 0;
    virtual void Write(ByteView bytes);
    virtual size_t Length() const;
    virtual void SetLength(size_t length);
    virtual size_t Position() const;
    virtual void SetPosition(size_t position);
    // Passes on written bytes that are still in a buffer.
    virtual void Flush() {}
    // Flushes the stream and releases its resources. The destructor does the same, but can't report a failure.
    virtual void Close() {}

    // Read exactly the requested number of bytes. A stream that ends earlier throws an EndOfStreamError.
    void ReadExactly(std::span<uint8_t> target);
    Bytes ReadBytes(size_t count);
    // All bytes that are left.
    Bytes ReadToEnd();
    void CopyTo(Stream &destination);

    template <StreamNumber T>
    T Read(std::endian order) {
        std::array<uint8_t, sizeof(T)> bytes;
        ReadExactly(bytes);
        if (order != std::endian::native)
            std::ranges::reverse(bytes);
        return std::bit_cast<T>(bytes);
    }
    template <StreamNumber T>
    void Write(T value, std::endian order) {
        auto bytes = std::bit_cast<std::array<uint8_t, sizeof(T)>>(value);
        if (order != std::endian::native)
            std::ranges::reverse(bytes);
        Write(ByteView(bytes));
    }
};

// A stream over bytes of its own, which grow as it writes. Writing replaces what lies at the position.
class MemoryStream : public Stream {
public:
    MemoryStream() = default;
    // Starts at the beginning of the content.
    explicit MemoryStream(Bytes content) : content(std::move(content)) {}

    bool CanWrite() const override { return true; }
    bool CanSeek() const override { return true; }
    using Stream::Read;
    using Stream::Write;
    size_t Read(std::span<uint8_t> target) override;
    void Write(ByteView bytes) override;
    size_t Length() const override { return content.size(); }
    // Cuts the content off, or fills it up with zeros. If the position lies beyond the new end, it moves to that end.
    void SetLength(size_t length) override;
    size_t Position() const override { return position; }
    // Takes any position from the beginning to the end. A position beyond the end throws an OutOfRangeError.
    void SetPosition(size_t position) override;

    // The whole content, whatever the position.
    const Bytes &Content() const { return content; }
    Bytes TakeContent();

private:
    Bytes content;
    size_t position = 0;
};

// Reads bytes that lie elsewhere, without copying them. They must outlive the stream, unless they are given as a
// std::shared_ptr.
class ViewStream : public Stream {
public:
    explicit ViewStream(ByteView content) : content(content) {}
    explicit ViewStream(std::shared_ptr<const Bytes> shared) : shared(std::move(shared)), content(*this->shared) {}

    bool CanSeek() const override { return true; }
    using Stream::Read;
    size_t Read(std::span<uint8_t> target) override;
    size_t Length() const override { return content.size(); }
    size_t Position() const override { return position; }
    void SetPosition(size_t position) override;

private:
    std::shared_ptr<const Bytes> shared;
    ByteView content;
    size_t position = 0;
};

}

using namespace Foundation;
