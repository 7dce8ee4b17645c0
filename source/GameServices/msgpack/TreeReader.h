#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Value.h"

#include <optional>

namespace gs::msgpack {

// The short way from bytes in memory to a tree, as JSONValueTemplate would read it. It keeps no state from which a read
// could go on and explains nothing: at anything amiss it gives up, and leaves the bytes to the unpacker.
class TreeReader {
public:
    struct Limits {
        // Sizes must stay below these.
        int32_t raw;
        int32_t array;
        int32_t map;
        // How many containers may lie within each other.
        int depth;
    };

    // The bytes are those behind the type byte of the value.
    TreeReader(ByteView bytes, Limits limits)
        : begin(bytes.data()), next(begin), end(begin + bytes.size()), unpromised(bytes.size()), limits(limits) {}

    std::optional<Value> tryRead(uint8_t headByte);
    size_t getReadByteCount() const { return size_t(next - begin); }

private:
    // These fill a value that is null.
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
    // Every value has a byte at least, so all containers together cannot announce more. That bounds the room made.
    size_t unpromised;
    Limits limits;
};

}
