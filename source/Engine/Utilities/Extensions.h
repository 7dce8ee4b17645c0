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

// Small operations on lists and texts that the standard library leaves to long expressions.
class Extensions {
public:
    template <typename List>
    static bool HasIndex(const List &list, int64_t index) {
        return index >= 0 && index < int64_t(std::size(list));
    }
    // The element, or an empty one outside the list.
    template <typename T>
    static T TryGet(const std::vector<T> &list, int64_t index) {
        return HasIndex(list, index) ? list[size_t(index)] : T();
    }
    // Removes the last element; an empty list gives an empty one.
    template <typename T>
    static T Pop(std::vector<T> &list) {
        if (list.empty())
            return T();
        T last = std::move(list.back());
        list.pop_back();
        return last;
    }

    // A random seed that is the same on every device and in every run. It takes one of 65,536 values.
    static int32_t DeterministicHash(std::string_view text);
    // For the rewards of a live event: one player gets the same ones on every device and after a restart.
    static int32_t RewardSeed(std::string_view eventUuid, std::string_view socialId,
                              std::initializer_list<std::string_view> parameters = {});
};

class DataExtension {
public:
    // A uniformly drawn element; an empty list is an ArgumentError.
    template <typename T>
    static const T &Random(const std::vector<T> &list, RandomGenerator &random = SharedRandom()) {
        if (list.empty())
            throw ArgumentError("list is empty");
        return list[size_t(random.NextInt(0, int32_t(list.size())))];
    }

    // A half goes to the even neighbour: 0.125 gives 12, 0.375 gives 38.
    static int32_t ToPercent(float value) { return Checked<int32_t>(value * 100); }
    // Digits only; -1 for any other text, and for a number that is too large. An empty text is 0.
    static int32_t ParsePositiveInt(std::string_view text);
};

class CRC16Util {
public:
    // A short checksum of a text as four hexadecimal digits: polynomial 0x1021, from 0xFFFF on, highest bits first.
    // Each character outside ASCII counts as a question mark.
    static std::string Generate(std::string_view text);
};

}
