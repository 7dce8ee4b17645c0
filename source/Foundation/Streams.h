#pragma once

#include "Foundation/Bytes.h"

#include <algorithm>
#include <bit>
#include <concepts>
#include <utility>

namespace Foundation {

template <typename T>
concept StreamNumber = (std::integral<T> && !std::same_as<T, bool>) || std::floating_point<T>;

// Bytes that are read and written one after the other. What a kind of stream cannot do (write, tell its length, jump)
// is an InvalidOperationError.
class Stream {
public:
    virtual ~Stream() = default;

    // Fills the target from its beginning and returns how many bytes came; 0 only at the end of the stream.
    virtual size_t Read(std::span<uint8_t> target) = 0;
    virtual void Write(ByteView bytes);
    virtual size_t Length() const;
    virtual size_t Position() const;
    virtual void SetPosition(size_t position);

    // These read exactly what is asked for; a stream that ends before is a FormatError.
    void ReadExactly(std::span<uint8_t> target);
    Bytes ReadBytes(size_t count);
    // All that is left.
    Bytes ReadToEnd();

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

    using Stream::Read;
    using Stream::Write;
    size_t Read(std::span<uint8_t> target) override;
    void Write(ByteView bytes) override;
    size_t Length() const override { return content.size(); }
    // Cuts the content off, or fills it up with zeros. A position beyond the new end moves there.
    void SetLength(size_t length);
    size_t Position() const override { return position; }
    // Anywhere from the beginning to the end; beyond is an OutOfRangeError.
    void SetPosition(size_t position) override;

    // Everything, whatever the position.
    const Bytes &Content() const { return content; }
    Bytes TakeContent();

private:
    Bytes content;
    size_t position = 0;
};

}

using namespace Foundation;
