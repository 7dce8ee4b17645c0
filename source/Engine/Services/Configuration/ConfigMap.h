#pragma once

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace Norvex {

// A small map that keeps the order of the configuration, for maps in which the first match wins.
template <typename T, typename Key = std::string>
class ConfigMap {
public:
    using key_type = Key;
    using mapped_type = T;

    // Returns null for an unknown key.
    const T *Find(const auto &key) const {
        const auto found = std::ranges::find_if(entries, [&](const auto &entry) { return entry.first == key; });
        return found != entries.end() ? &found->second : nullptr;
    }
    T *Find(const auto &key) { return const_cast<T *>(std::as_const(*this).Find(key)); }
    bool contains(const auto &key) const { return Find(key) != nullptr; }
    // Adds a new key at the end.
    T &operator[](const Key &key) {
        T *found = Find(key);
        return found ? *found : entries.emplace_back(key, T()).second;
    }

    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }
    size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }
    void clear() { entries.clear(); }
    bool operator==(const ConfigMap &) const = default;

private:
    std::vector<std::pair<Key, T>> entries;
};

}
