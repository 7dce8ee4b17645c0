/*
 * Copies bytes into and out of a circular array, each time in up to two pieces: one up to the
 * array's end and one from its start. The stored bytes begin at tail and span length, so Write
 * changes just length, while Read moves both. The arguments are checked before anything is copied,
 * so a call that throws leaves the queue as it was.
 */
#include "GameServices/util/FIFOBuffer.h"

#include "Foundation/Errors.h"
#include "Foundation/Format.h"

#include <algorithm>

namespace gs::util {

static int32_t CheckedCount(std::string_view access, size_t size, int32_t offset, int32_t count) {
    if (offset < 0)
        throw ArgumentError(Format("Bad {0}: offset = {1}", access, offset));
    if (size_t(offset) >= size)
        throw ArgumentError(Format("Bad {0}: offset >= buffer.Length ({1} >= {2})", access, offset, size));
    return count < 0 ? int32_t(size) - offset : count;
}

// The offset must have passed CheckedCount, or the subtraction would wrap around.
static void RequireInside(size_t size, int32_t offset, int32_t count) {
    if (size_t(count) > size - size_t(offset))
        throw OutOfRangeError("The sum of offset and count is greater than the buffer length. ");
}

int32_t FIFOBuffer::Write(ByteView buffer, int32_t offset, int32_t count) {
    count = CheckedCount("write", buffer.size(), offset, count);
    if (count > Capacity() - length)
        throw ArgumentError(Format("Bad write: count > free space ({0} > {1}), capacity = {2}", count,
                                   Capacity() - length, Capacity()));
    RequireInside(buffer.size(), offset, count);
    // With a capacity of 0 this return also keeps the modulo below from dividing by zero.
    if (count == 0)
        return 0;
    const int32_t head = (tail + length) % Capacity();
    // With capacity 8, tail 6 and length 1, three bytes start at index 7: one goes there, two go
    // to indexes 0 and 1.
    const int32_t beforeWrap = std::min(count, Capacity() - head);
    std::copy_n(buffer.data() + offset, beforeWrap, circularArray.data() + head);
    std::copy_n(buffer.data() + offset + beforeWrap, count - beforeWrap, circularArray.data());
    length += count;
    return count;
}

int32_t FIFOBuffer::Read(std::span<uint8_t> buffer, int32_t offset, int32_t count) {
    // Cut to the stored bytes first, so that the range check judges what is really copied.
    count = std::min(CheckedCount("read", buffer.size(), offset, count), length);
    RequireInside(buffer.size(), offset, count);
    if (count == 0)
        return 0;
    const int32_t beforeWrap = std::min(count, Capacity() - tail);
    std::copy_n(circularArray.data() + tail, beforeWrap, buffer.data() + offset);
    std::copy_n(circularArray.data(), count - beforeWrap, buffer.data() + offset + beforeWrap);
    tail = (tail + count) % Capacity();
    length -= count;
    return count;
}

}
