#pragma once

#include "CommonSdk/Utils/JsonExtensions.h"

#include <algorithm>
#include <span>
#include <string>
#include <vector>

namespace Kelvane::CommonSdk {

// Splits the items into chunks; the last one may be shorter. A size of 0 puts all items into one chunk.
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

// Adds every entry of the other map. If both maps have a key, it gets the other map's value, or the resolver's result
// for the two values: Merge(map, other, ListMergeResolver<T>).
template <typename Map>
void Merge(Map &map, const Map &other) {
    for (const auto &[key, value] : other)
        map.insert_or_assign(key, value);
}
template <typename Map, typename Resolver>
void Merge(Map &map, const Map &other, Resolver resolver) {
    for (const auto &[key, value] : other) {
        const auto [entry, isNew] = map.try_emplace(key, value);
        if (!isNew)
            entry->second = resolver(entry->second, value);
    }
}
template <typename T>
std::vector<T> ListMergeResolver(std::vector<T> first, const std::vector<T> &second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

// Reads a value that the map holds as JSON text. Returns T() if the key is missing.
template <typename T, typename Map>
T GetObject(const Map &texts, const std::string &key) {
    const auto found = texts.find(key);
    return found == texts.end() ? T() : FromJson<T>(found->second);
}
template <typename Map, typename T>
void AddObject(Map &texts, const std::string &key, const T &value) {
    texts.insert_or_assign(key, ToJson(value));
}

}
