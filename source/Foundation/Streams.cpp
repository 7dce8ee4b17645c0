/*
 * Supplies what all streams share on top of a single virtual Read, and two streams over memory.
 * The base versions of the optional operations throw, so a kind of stream overrides only what it
 * can do. ReadExactly repeats Read until its target is full and ReadBytes builds on it, while
 * ReadToEnd and CopyTo go on until Read returns 0. Both memory streams share one read routine and
 * one position check, and rely on the position never passing the end of the content.
 */
#include "Foundation/Streams.h"

#include "Foundation/Errors.h"

#include <utility>

namespace Foundation {

void Stream::Write(ByteView) { throw InvalidOperationError("The stream cannot be written"); }
size_t Stream::Length() const { throw InvalidOperationError("The stream does not know its length"); }
void Stream::SetLength(size_t) { throw InvalidOperationError("The stream cannot change its length"); }
size_t Stream::Position() const { throw InvalidOperationError("The stream does not know its position"); }
void Stream::SetPosition(size_t) { throw InvalidOperationError("The stream can only be read onwards"); }

void Stream::ReadExactly(std::span<uint8_t> target) {
    while (!target.empty()) {
        // Read may return fewer bytes than were asked for, so only the part that is still unfilled
        // is asked for again.
        const size_t count = Read(target);
        if (count == 0)
            throw EndOfStreamError();
        target = target.subspan(count);
    }
}

// Memory is taken block by block as the bytes come, since a wrong count from outside could ask for far too much.
static constexpr size_t blockSize = 16384;

Bytes Stream::ReadBytes(size_t count) {
    Bytes bytes;
    while (bytes.size() < count) {
        const size_t start = bytes.size();
        // A count of 40000 is read as blocks of 16384, 16384 and 7232 bytes.
        bytes.resize(start + std::min(count - start, blockSize));
        ReadExactly(std::span(bytes).subspan(start));
    }
    return bytes;
}

Bytes Stream::ReadToEnd() {
    Bytes bytes;
    std::array<uint8_t, blockSize> block;
    while (const size_t count = Read(block))
        bytes.insert(bytes.end(), block.begin(), block.begin() + count);
    return bytes;
}

void Stream::CopyTo(Stream &destination) {
    Bytes block(40960);
    while (const size_t count = Read(block))
        destination.Write(ByteView(block.data(), count));
}

static size_t ReadFromMemory(ByteView content, size_t &position, std::span<uint8_t> target) {
    // The position must not exceed the size, or this unsigned subtraction would wrap around. At
    // the end the part is empty, so 0 is returned.
    const ByteView part = content.subspan(position, std::min(target.size(), content.size() - position));
    std::copy_n(part.data(), part.size(), target.data());
    position += part.size();
    return part.size();
}

static size_t PositionWithin(ByteView content, size_t position) {
    if (position > content.size())
        throw OutOfRangeError("The position lies beyond the end of the stream");
    return position;
}

size_t MemoryStream::Read(std::span<uint8_t> target) { return ReadFromMemory(content, position, target); }

void MemoryStream::Write(ByteView bytes) {
    // Writing 5 bytes at position 8 of 10 replaces 2 and appends 3; the position then is 13, the
    // new end.
    const size_t replaced = std::min(bytes.size(), content.size() - position);
    std::copy_n(bytes.data(), replaced, content.data() + position);
    content.insert(content.end(), bytes.data() + replaced, bytes.data() + bytes.size());
    position += bytes.size();
}

void MemoryStream::SetLength(size_t length) {
    content.resize(length);
    position = std::min(position, length);
}

void MemoryStream::SetPosition(size_t value) { position = PositionWithin(content, value); }

Bytes MemoryStream::TakeContent() {
    // The content becomes empty, so an old position would lie beyond its end.
    position = 0;
    return std::exchange(content, {});
}

size_t ViewStream::Read(std::span<uint8_t> target) { return ReadFromMemory(content, position, target); }
void ViewStream::SetPosition(size_t value) { position = PositionWithin(content, value); }

}
