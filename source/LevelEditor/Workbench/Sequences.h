#pragma once

#include "Foundation/Format.h"
#include "Foundation/Types.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"

#include <algorithm>
#include <vector>

// Functions for lists: their text, their parts, and the combinations of their elements.
namespace LevelEditor::PexlarUtils {

// Returns a text such as "[1.50, 2.25]"; an empty one for null. The format is only used for floats, as in ToText.
template <typename T>
std::string ArrayToString(const std::vector<T> *array, std::string_view formatStr = {}) {
    if (!array)
        return "";
    std::string text = "[";
    for (const T &element : *array) {
        if (text.size() > 1)
            text += ", ";
        if constexpr (std::same_as<T, float>)
            text += formatStr.empty() ? ToText(element) : ToText(element, formatStr);
        else
            text += Format("{0}", element);
    }
    return text + "]";
}
template <typename T>
std::string ListToString(const std::vector<T> *list, std::string_view formatStr = {}) {
    return ArrayToString(list, formatStr);
}

// A sequence whose elements are made each time it is iterated over.
template <typename Next>
class LazySequence {
public:
    // The function returns the element with the given index.
    LazySequence(uint64_t count, Next next) : count(count), next(std::move(next)) {}

    class Iterator {
    public:
        Iterator(const LazySequence *sequence, uint64_t index) : sequence(sequence), index(index) {}
        auto operator*() const { return sequence->next(index); }
        Iterator &operator++() {
            ++index;
            return *this;
        }
        bool operator==(const Iterator &other) const { return index == other.index; }

    private:
        const LazySequence *sequence;
        uint64_t index;
    };
    Iterator begin() const { return {this, 0}; }
    Iterator end() const { return {this, count}; }

private:
    uint64_t count;
    Next next;
};

// All ways to choose one element of each list, the last changing fastest: (1, a), (1, b), (2, a), (2, b).
template <typename T>
auto CartesianProduct(std::vector<std::vector<T>> sequences) {
    uint64_t count = 1;
    for (const std::vector<T> &sequence : sequences)
        count *= sequence.size();
    return LazySequence(count, [sequences = std::move(sequences)](uint64_t index) {
        std::vector<T> combination(sequences.size());
        for (size_t i = sequences.size(); i-- > 0; index /= sequences[i].size())
            combination[i] = sequences[i][index % sequences[i].size()];
        return combination;
    });
}

// Every selection of the elements, from none to all of them. There may be 30 elements at most.
template <typename T>
auto Combinations(std::vector<T> source) {
    if (source.size() > 30)
        throw ArgumentError("Too many elements to combine");
    const uint64_t count = uint64_t(1) << source.size();
    return LazySequence(count, [source = std::move(source)](uint64_t mask) {
        std::vector<T> subset;
        for (size_t i = 0; i < source.size(); ++i) {
            if (mask >> i & 1)
                subset.push_back(source[i]);
        }
        return subset;
    });
}

// Splits the list into batches of this size if isSizeGroupSize, else into this many groups, to which the items are
// dealt in turn.
template <typename T>
std::vector<std::vector<T>> PartitionList(const std::vector<T> &source, int32_t size, bool isSizeGroupSize) {
    if (size < 1)
        throw ArgumentError("size must be > 0");
    std::vector<std::vector<T>> groups;
    for (size_t i = 0; i < source.size(); ++i) {
        const size_t key = isSizeGroupSize ? i / size_t(size) : i % size_t(size);
        if (key >= groups.size())
            groups.emplace_back();
        groups[key].push_back(source[i]);
    }
    return groups;
}

// The number of items that are enabled. Null counts as an empty list, and the items may be pointers.
template <typename T>
int32_t GetEnablableItemCount(const std::vector<T> *items) {
    if (!items)
        return 0;
    return int32_t(std::ranges::count_if(*items, [](const T &item) {
        if constexpr (requires { item->Enabled(); })
            return item->Enabled();
        else
            return item.Enabled();
    }));
}

// Returns the enum's value with exactly this name. Throws an ArgumentError for any other text.
template <typename E>
    requires std::is_enum_v<E>
E ToEnum(std::string_view enumStr) {
    if (const std::optional<E> member = ParseEnum<E>(enumStr))
        return *member;
    throw ArgumentError("\"" + std::string(enumStr) + "\" is no " + EnumType::Of<E>().FullName());
}

}
