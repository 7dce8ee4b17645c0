/*
 * Stores records in a fixed set of slots and overwrites the oldest once all are used. The pointer
 * names the next slot to write, and loop tells a full buffer from an empty one when the pointer is
 * 0.
 */
#include "GameServices/util/RingBuffer.h"

#include "GameServices/log/Logger.h"

namespace gs::util {

RingBuffer::RingBuffer(int32_t maxSize) {
    if (maxSize < 1)
        throw OutOfRangeError("A ring needs at least one slot");
    buffer.resize(size_t(maxSize), nullptr);
}

void RingBuffer::Push(Dictionary record) {
    buffer[pointer] = std::move(record);
    Advance();
}

void RingBuffer::Init(const List &values) {
    if (values.Count() > buffer.size())
        LoggerFactory::GetLogger<RingBuffer>().Warn(
            "Initialized RingBuffer with smaller size than initial values, it will loop.");
    for (const Value &value : values)
        Push(value.IsDictionary() ? value.AsDictionary() : nullptr);
}

// With three slots, a fourth push leaves the pointer at 1, so Elements starts at slot 1 and
// GetLastElement returns slot 0.
void RingBuffer::Advance() {
    pointer = (pointer + 1) % Size();
    loop |= pointer == 0;
}

void RingBuffer::Reset() {
    pointer = 0;
    loop = false;
}

// When the count is 0 this is slot 0, which after a Reset may still hold an old record.
const Dictionary &RingBuffer::GetLastElement() const {
    return buffer[Count() == 0 ? 0 : (pointer + Size() - 1) % Size()];
}

std::vector<Dictionary> RingBuffer::Elements() const {
    std::vector<Dictionary> elements;
    for (int32_t i = 0; i < Count(); ++i)
        elements.push_back(buffer[((loop ? pointer : 0) + i) % Size()]);
    return elements;
}

}
