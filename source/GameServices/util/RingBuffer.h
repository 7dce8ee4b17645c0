#pragma once

#include "Foundation/Value.h"

#include <vector>

namespace gs::util {

// The last so many records. A slot that was never written holds none.
class RingBuffer {
public:
    // At least one slot; fewer are an OutOfRangeError.
    explicit RingBuffer(int32_t maxSize);

    void Push(Dictionary record);
    // Pushes them all; what is no dictionary becomes none.
    void Init(const List &values);
    // Counts the current slot as written.
    void Advance();
    // The slots keep their records, to be used again.
    void Reset();

    int32_t Position() const { return pointer; }
    int32_t Size() const { return int32_t(buffer.size()); }
    int32_t Count() const { return loop ? Size() : pointer; }
    // What the next push overwrites.
    const Dictionary &GetCurrentElement() const { return buffer[pointer]; }
    const Dictionary &GetLastElement() const;
    // Oldest first.
    std::vector<Dictionary> Elements() const;

private:
    std::vector<Dictionary> buffer;
    int32_t pointer = 0;
    // It has wrapped.
    bool loop = false;
};

}
