#pragma once

#include <functional>
#include <map>

namespace Norvex {

// Makes a missing value when it is first asked for, and keeps it: a cache that loads everything once.
template <typename K, typename V>
class DefaultDictionary {
public:
    using Allocator = std::function<V(const K &key)>;

    explicit DefaultDictionary(Allocator allocator) : allocator(std::move(allocator)) {}

    V &operator[](const K &key) {
        const auto found = items.find(key);
        return found != items.end() ? found->second : items.emplace(key, allocator(key)).first->second;
    }
    // What there is, without making anything.
    const std::map<K, V> &Items() const { return items; }
    void Clear() { items.clear(); }

private:
    Allocator allocator;
    std::map<K, V> items;
};

}
