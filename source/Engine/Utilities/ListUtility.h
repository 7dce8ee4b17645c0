#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

namespace Norvex {

class ListUtility {
public:
    // Swaps the item with the one at the index. Does nothing if the item is not in the list.
    template <typename T>
    static void Swap(std::vector<T> &list, const T &item, size_t newIndex) {
        const auto place = std::ranges::find(list, item);
        if (place != list.end())
            std::swap(*place, list.at(newIndex));
    }

    // Splits the list into chunks of this size; the last one may be smaller. A size of 0 gives a single chunk.
    template <typename T>
    static std::vector<std::vector<T>> BalancedChunkedList(const std::vector<T> &collection, int32_t chunkSize) {
        const size_t size = chunkSize > 0 ? size_t(chunkSize) : collection.size();
        std::vector<std::vector<T>> chunks;
        for (auto rest = collection.begin(); rest != collection.end();) {
            const auto end = rest + std::ptrdiff_t(std::min(size, size_t(collection.end() - rest)));
            chunks.emplace_back(rest, end);
            rest = end;
        }
        return chunks;
    }
    // Splits the list into at most this number of equal chunks: 9 items in 4 chunks give 3 chunks of 3.
    template <typename T>
    static std::vector<std::vector<T>> SplitChunkedList(const std::vector<T> &collection, int32_t numberOfChunks) {
        const int32_t count = int32_t(collection.size());
        const int32_t size = numberOfChunks > 0 ? (count + numberOfChunks - 1) / numberOfChunks : 0;
        return BalancedChunkedList(collection, size);
    }
};

}
