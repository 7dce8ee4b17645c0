#pragma once

#include "Foundation/Value.h"

#include <vector>

namespace gs::util {

// Keeps the last maxSize records. A slot that was never written is null.
class RingBuffer {
public:
    // Throws an OutOfRangeError if maxSize is below 1.
    explicit RingBuffer(int32_t maxSize);

    void Push(Dictionary record);
    // Pushes all values; anything but a dictionary becomes null.
    void Init(const List &values);
    // Moves on to the next slot, as if the current one had been written.
    void Advance();
    // Empties the buffer, but the slots keep their records, to be used again.
    void Reset();

    int32_t Position() const { return pointer; }
    int32_t Size() const { return int32_t(buffer.size()); }
    int32_t Count() const { return loop ? Size() : pointer; }
    // Returns the slot that the next push overwrites.
    const Dictionary &GetCurrentElement() const { return buffer[pointer]; }
    const Dictionary &GetLastElement() const;
    // Oldest first.
    std::vector<Dictionary> Elements() const;

private:
    std::vector<Dictionary> buffer;
    int32_t pointer = 0;
    // Whether the buffer has wrapped around.
    bool loop = false;
};

}
