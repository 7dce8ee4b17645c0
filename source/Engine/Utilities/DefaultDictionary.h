#pragma once

#include "Foundation/Errors.h"

#include <algorithm>
#include <functional>
#include <map>
#include <span>

namespace Norvex {

// A map that creates a missing value on first access and keeps it, like a cache.
template <typename K, typename V>
class DefaultDictionary {
public:
    using Allocator = std::function<V(const K &key)>;

    explicit DefaultDictionary(Allocator allocator) : allocator(std::move(allocator)) {}

    V &operator[](const K &key) {
        const auto found = items.find(key);
        return found != items.end() ? found->second : items.emplace(key, allocator(key)).first->second;
    }
    // TryGetValue and Contains also create missing values, so TryGetValue always returns true.
    bool TryGetValue(const K &key, V &value) {
        value = (*this)[key];
        return true;
    }
    bool Contains(const K &key, const V &value) { return (*this)[key] == value; }

    // The following functions don't create values.
    const std::map<K, V> &Items() const { return items; }
    int Count() const { return int(items.size()); }
    bool ContainsKey(const K &key) const { return items.contains(key); }
    // Copies as many as fit.
    void CopyTo(std::span<std::pair<K, V>> places) const {
        std::copy_n(items.begin(), std::min(items.size(), places.size()), places.begin());
    }
    void Set(const K &key, V value) { items.insert_or_assign(key, std::move(value)); }
    // Throws a DuplicateKeyError if the key exists.
    void Add(const K &key, V value) {
        if (!items.emplace(key, std::move(value)).second)
            throw DuplicateKeyError("The dictionary has the key already");
    }
    // Returns whether the key existed. With a value, removes the key only if it has this value.
    bool Remove(const K &key) { return items.erase(key) > 0; }
    bool Remove(const K &key, const V &value) { return ContainsKey(key) && items.at(key) == value && Remove(key); }
    void Clear() { items.clear(); }

private:
    Allocator allocator;
    std::map<K, V> items;
};

}
