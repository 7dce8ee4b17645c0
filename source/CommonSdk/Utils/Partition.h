#pragma once

#include <algorithm>
#include <span>
#include <vector>

namespace Kelvane::CommonSdk {

// The items in their order, cut into chunks; the last one may be shorter. A size of 0 puts all into one.
template <typename T>
std::vector<std::vector<T>> Partition(const std::vector<T> &items, size_t chunkSize) {
    std::vector<std::vector<T>> chunks;
    for (std::span<const T> rest(items); !rest.empty();) {
        const std::span<const T> chunk = rest.first(chunkSize == 0 ? rest.size() : std::min(chunkSize, rest.size()));
        chunks.emplace_back(chunk.begin(), chunk.end());
        rest = rest.subspan(chunk.size());
    }
    return chunks;
}

}
