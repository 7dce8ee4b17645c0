#pragma once

#include <array>
#include <cstdint>

namespace gs::msgpack {

// The arrays and maps that are open, and how many values each still expects. Keys and values of a map both count.
// Level 0 stands for the top level, whose count is never looked at.
class ContainerStack {
public:
    static constexpr int MAX_STACK_SIZE = 128;
    enum Type : int8_t { TYPE_INVALID, TYPE_ARRAY, TYPE_MAP };

    // pushArray and pushMap throw a MessagePackException if too many containers are open.
    void pushArray(int32_t size) { push(TYPE_ARRAY, size); }
    void pushMap(int32_t size) { push(TYPE_MAP, int64_t(size) * 2); }
    void pop() { topCount = counts[--top]; }
    void clear() { top = 0; }

    void reduceCount() { --topCount; }
    int64_t getTopCount() const { return topCount; }
    bool topIsArray() const { return types[top] == TYPE_ARRAY; }
    bool topIsMap() const { return types[top] == TYPE_MAP; }
    int getDepth() const { return top; }
    // Whether the innermost open container already has all its values.
    bool isExhausted() const { return topCount <= 0 && top > 0; }
    void checkCount() const {
        if (isExhausted()) [[unlikely]]
            failExhausted();
    }

protected:
    // "write" or "read", for messages.
    explicit ContainerStack(const char *verb) : verb(verb) {}

    int64_t topCount = 0;

private:
    void push(Type type, int64_t count) {
        if (top + 1 == MAX_STACK_SIZE) [[unlikely]]
            failTooDeep();
        counts[top++] = topCount;
        types[top] = type;
        topCount = count;
    }
    [[noreturn]] void failExhausted() const;
    [[noreturn]] static void failTooDeep();

    const char *verb;
    int top = 0;
    std::array<Type, MAX_STACK_SIZE> types{};
    // How many values the open containers still expect. The count of the innermost is in topCount instead.
    std::array<int64_t, MAX_STACK_SIZE> counts;
};

class PackerStack : public ContainerStack {
public:
    PackerStack() : ContainerStack("write") {}
};

class UnpackerStack : public ContainerStack {
public:
    UnpackerStack() : ContainerStack("read") {}
};

// A stack whose count of values to read can also grow, for readers that go back and read some again.
class ModifiableUnpackerStack : public UnpackerStack {
public:
    void increaseCount(int32_t count = 1) { topCount += count; }
};

}
