/*
 * Turns the raw bytes of a fuzzer into numbers, choices and texts, and stops the program when a
 * condition fails. All reading goes through Take, which shortens the remaining view, so the order
 * of calls decides which bytes become which value. The same input with the same calls gives the
 * same values, which makes a failure repeatable.
 */
#pragma once

#include "Foundation/Bytes.h"

#include <algorithm>
#include <concepts>
#include <cstdlib>
#include <initializer_list>
#include <span>

// Checks what must be true whatever the input is.
inline void Expect(bool condition) {
    // Unlike assert, this also works in builds that define NDEBUG, and a fuzzer notices the abort.
    if (!condition)
        std::abort();
}

// Makes values of a fuzzer's input, one after the other. After its end there are only zeros.
class FuzzedBytes {
public:
    FuzzedBytes(const uint8_t *data, size_t size) : left(data, size) {}

    template <std::integral T>
    T Number() {
        uint64_t number = 0;
        // The first byte becomes the highest: 01 02 gives 258 as a uint16_t.
        for (size_t i = 0; i < sizeof(T); ++i)
            number = number << 8 | Next();
        return T(number);
    }
    // Both limits are included.
    template <std::integral T>
    T NumberFrom(T least, T greatest) {
        // Unsigned, so that the distance between a negative and a positive limit can't overflow.
        // From -5 to 5 it is 10; one byte is read, and 23 gives 23 % 11 = 1, thus -4.
        const uint64_t range = uint64_t(greatest) - uint64_t(least);
        uint64_t number = 0;
        for (uint64_t rest = range; rest > 0; rest >>= 8)
            number = number << 8 | Next();
        return T(uint64_t(least) + number % (range + 1));
    }
    bool Flag() { return Next() & 1; }
    template <typename T>
    T OneOf(std::span<const T> values) {
        // Needs at least one value, as the greatest index is the size less one.
        return values[NumberFrom<size_t>(0, values.size() - 1)];
    }
    template <typename T>
    T OneOf(std::initializer_list<T> values) {
        return OneOf(std::span<const T>(values.begin(), values.size()));
    }

    Bytes Take(size_t size) {
        // Near the end this gives fewer bytes than asked for, without an error.
        const auto taken = left.first(std::min(size, left.size()));
        left = left.subspan(taken.size());
        return Bytes(taken.begin(), taken.end());
    }
    Bytes Rest() { return Take(left.size()); }
    std::string Text(size_t longest) { return ToString(Take(NumberFrom<size_t>(0, longest))); }
    std::string RestAsText() { return ToString(Rest()); }

private:
    uint8_t Next() {
        const Bytes next = Take(1);
        return next.empty() ? 0 : next[0];
    }
    static std::string ToString(const Bytes &bytes) { return std::string(ByteView(bytes).Text()); }

    // Only a view, so the input must outlive this object.
    std::span<const uint8_t> left;
};
