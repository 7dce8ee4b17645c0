#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Value.h"

#include <optional>

namespace gs::msgpack {

// Reads bytes in memory into a tree, like JSONValueTemplate but faster. It can't resume a read or explain an error: if
// anything is wrong, tryRead returns nullopt, and the bytes are left to MessagePackUnpacker.
class TreeReader {
public:
    struct Limits {
        // The size of a raw, array or map must be less than its limit here.
        int32_t raw;
        int32_t array;
        int32_t map;
        // How many containers may lie within each other.
        int depth;
    };

    // The bytes are those after the type byte of the value.
    TreeReader(ByteView bytes, Limits limits)
        : begin(bytes.data()), next(begin), end(begin + bytes.size()), unpromised(bytes.size()), limits(limits) {}

    std::optional<Value> tryRead(uint8_t headByte);
    size_t getReadByteCount() const { return size_t(next - begin); }

private:
    // The value to fill must be null.
    void read(uint8_t headByte, Value &to);
    void readScalar(uint8_t headByte, Value &to);
    void readArray(uint8_t headByte, Value &to);
    void readMap(uint8_t headByte, Value &to);

    std::string_view takeText(uint8_t headByte);
    size_t takeSize(uint8_t headByte, int32_t limit);
    template <typename T>
    T take();
    const uint8_t *takeBytes(size_t count);
    void enter(size_t values);

    const uint8_t *const begin;
    const uint8_t *next;
    const uint8_t *const end;
    // How many values arrays and maps may still announce. It begins with the number of bytes, as each value takes at
    // least one: so a wrong size can't reserve much memory.
    size_t unpromised;
    Limits limits;
};

}
