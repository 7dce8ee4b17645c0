#pragma once

#include "Foundation/Numbers.h"
#include "Foundation/Random.h"

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Norvex {

// Helpers for lists and texts that would otherwise need long expressions.
class Extensions {
public:
    template <typename List>
    static bool HasIndex(const List &list, int64_t index) {
        return index >= 0 && index < int64_t(std::size(list));
    }
    // Returns an empty value if the index is outside the list.
    template <typename T>
    static T TryGet(const std::vector<T> &list, int64_t index) {
        return HasIndex(list, index) ? list[size_t(index)] : T();
    }
    // Removes and returns the last element, or an empty value if the list is empty.
    template <typename T>
    static T Pop(std::vector<T> &list) {
        if (list.empty())
            return T();
        T last = std::move(list.back());
        list.pop_back();
        return last;
    }

    // A random seed for the text, the same on every device and in every run. Has only 65,536 different values.
    static int32_t DeterministicHash(std::string_view text);
    // A seed for a live event's rewards, so that a player gets the same ones on every device and after a restart.
    static int32_t RewardSeed(std::string_view eventUuid, std::string_view socialId,
                              std::initializer_list<std::string_view> parameters = {});
};

class DataExtension {
public:
    // Each element has the same chance. Throws an ArgumentError if the list is empty.
    template <typename T>
    static const T &Random(const std::vector<T> &list, RandomGenerator &random = SharedRandom()) {
        if (list.empty())
            throw ArgumentError("list is empty");
        return list[size_t(random.NextInt(0, int32_t(list.size())))];
    }

    // Halves are rounded to the even number: 0.125 gives 12, 0.375 gives 38.
    static int32_t ToPercent(float value) { return Checked<int32_t>(value * 100); }
    // Accepts digits only. Returns -1 for any other text or a number that is too large, and 0 for an empty text.
    static int32_t ParsePositiveInt(std::string_view text);
};

class CRC16Util {
public:
    // A short checksum as four hexadecimal digits: CRC with polynomial 0x1021, initial value 0xFFFF, highest bits
    // first. Non-ASCII characters count as question marks.
    static std::string Generate(std::string_view text);
};

}
