/*
 * Serves bytes from the window between next and end, and turns to the source only when that runs
 * out. Numbers are gathered into the window, while longer reads drain it and then fetch straight
 * into the target. Either way, each byte read is counted once and passed to the tap if one is set.
 */
#include "GameServices/msgpack/Input.h"

#include "Foundation/Format.h"
#include "Foundation/Types.h"

namespace gs::msgpack {

void Input::read(std::span<uint8_t> target) {
    while (!target.empty())
        target = target.subspan(readSome(target));
}

// The target must not be empty, since a count of 0 is taken for the end of the input.
size_t Input::readSome(std::span<uint8_t> target) {
    if (const size_t count = std::min(target.size(), size_t(end - next))) {
        std::copy_n(next, count, target.data());
        consume(count);
        return count;
    }
    const size_t count = fetch(target);
    if (count == 0)
        throw EndOfStreamError();
    // Fetched bytes never pass through consume(), so they are tapped and counted here.
    if (tap)
        tap->PushBytes(ByteView(target.data(), count));
    readByteCount += int64_t(count);
    return count;
}

void Input::setPosition(size_t position) {
    const size_t before = canSeek() ? getPosition() : 0;
    seek(position);
    // Otherwise a later advance() would skip the size of a number seen before the jump.
    filled = 0;
    // The count moves with the position: going from 10 back to 4 lowers it by 6.
    readByteCount += int64_t(position) - int64_t(before);
}

size_t StreamInput::getPosition() const {
    requireSeeking("getPosition");
    // The stream is ahead by the bytes still held: at 12 with 3 held, the position is 9.
    return ins.Position() - size_t(end - next);
}

void StreamInput::gather(size_t count) {
    size_t held = size_t(end - next);
    // The held bytes may lie further along in this same buffer, so the ranges can overlap.
    if (held > 0)
        std::memmove(swizzleBuffer.data(), next, held);
    next = swizzleBuffer.data();
    // Moving the end after each partial read keeps the bytes that arrived, even if the stream then
    // ends.
    for (end = next + held; held < count; end = next + held) {
        const size_t arrived = ins.Read(std::span(swizzleBuffer.data() + held, count - held));
        if (arrived == 0)
            throw EndOfStreamError();
        held += arrived;
    }
}

void StreamInput::seek(size_t position) {
    requireSeeking("setPosition");
    ins.SetPosition(position);
    // Drops the held bytes, which belong to the old position.
    next = end;
}

void StreamInput::requireSeeking(const char *operation) const {
    if (!canSeek())
        throw InvalidOperationError(
            Format("{0}() not supported for stream: {1}", operation, Type::OfObject(ins).Name()));
}

ByteArrayInput::ByteArrayInput(ByteView array, size_t offset, size_t count) : array(array) {
    // Subtracting avoids the overflow that offset + count could have. For 10 bytes, offset 6 and
    // count 5 fail because 5 > 4.
    if (offset > array.size() || count > array.size() - offset)
        throw OutOfRangeError("The slice lies outside the array");
    slice = array.subspan(offset, count);
    next = slice.data();
    end = next + slice.size();
}

void ByteArrayInput::seek(size_t position) {
    if (position > slice.size())
        throw OutOfRangeError("The position lies beyond the end of the array");
    next = slice.data() + position;
}

}
