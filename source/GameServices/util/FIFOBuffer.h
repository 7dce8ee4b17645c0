#pragma once

#include "Foundation/Bytes.h"

namespace gs::util {

// A queue of bytes with a fixed capacity. A negative count means all bytes of the caller's buffer from the offset on.
// An offset outside that buffer throws an ArgumentError.
class FIFOBuffer {
public:
    explicit FIFOBuffer(int32_t capacity) : circularArray(size_t(capacity)) {}

    // Throws an ArgumentError if there is not enough room.
    int32_t Write(ByteView buffer, int32_t offset = 0, int32_t count = -1);
    // Returns how many bytes were read.
    int32_t Read(std::span<uint8_t> buffer, int32_t offset = 0, int32_t count = -1);
    void Clear() { tail = length = 0; }

    int32_t Length() const { return length; }
    int32_t Capacity() const { return int32_t(circularArray.size()); }

private:
    Bytes circularArray;
    // The index at which the next read starts.
    int32_t tail = 0;
    int32_t length = 0;
};

}
