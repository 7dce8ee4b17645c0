#pragma once

#include "Foundation/FieldKinds.h"

#include <algorithm>
#include <memory>
#include <vector>

// Types for the fields of described structs in the client libraries.
namespace Kelvane::CommonSdk {

// Maps text keys to values, in the order in which the keys came. It is made for few entries. References are valid until
// a key is added or removed.
template <typename T>
class OrderedMap {
public:
    using key_type = std::string;
    using mapped_type = T;
    using value_type = std::pair<std::string, T>;
    // Types with a key_compare count as sorted already. So this map isn't sorted when it is written, and files keep its
    // order.
    using key_compare = void;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> list) {
        for (const value_type &entry : list)
            (*this)[entry.first] = entry.second;
    }

    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }
    size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }

    auto find(std::string_view key) { return std::ranges::find(entries, key, &value_type::first); }
    auto find(std::string_view key) const { return std::ranges::find(entries, key, &value_type::first); }
    bool contains(std::string_view key) const { return find(key) != end(); }
    // Returns null if the key is missing.
    const T *Find(std::string_view key) const {
        const auto found = find(key);
        return found == end() ? nullptr : &found->second;
    }
    T *Find(std::string_view key) { return const_cast<T *>(std::as_const(*this).Find(key)); }
    // Adds the key if it is new.
    T &operator[](std::string_view key) {
        if (T *found = Find(key))
            return *found;
        return entries.emplace_back(std::string(key), T()).second;
    }

    bool erase(std::string_view key) {
        return std::erase_if(entries, [key](const value_type &entry) { return entry.first == key; }) > 0;
    }
    void clear() { entries.clear(); }

private:
    std::vector<value_type> entries;
};

// The value of a field, or null. Copies of the struct that has the field share the value.
template <typename T>
class Shared : public std::shared_ptr<T> {
public:
    using std::shared_ptr<T>::shared_ptr;
    Shared(std::shared_ptr<T> part) : std::shared_ptr<T>(std::move(part)) {}
    Shared(T part) : std::shared_ptr<T>(std::make_shared<T>(std::move(part))) {}
};

}

template <typename T>
struct Foundation::Detail::FieldKind<Kelvane::CommonSdk::Shared<T>> {
    using Part = Kelvane::CommonSdk::Shared<T>;
    static constexpr bool isOpaque = FieldKind<T>::isOpaque;

    static const FieldType &Get() {
        static constexpr OptionalField type(typeid(Part), &FieldType::Of<T>,
                                            {[](const void *place) -> void * { return As<Part>(place).get(); },
                                             [](void *place) -> void * {
                                                 As<Part>(place) = std::make_shared<T>();
                                                 return As<Part>(place).get();
                                             },
                                             [](void *place) { As<Part>(place).reset(); }});
        return type;
    }
};
