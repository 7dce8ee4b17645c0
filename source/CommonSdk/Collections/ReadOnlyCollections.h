#pragma once

#include "CommonSdk/Collections/CollectionConverter.h"
#include "CommonSdk/Collections/CopyItems.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

#include <ranges>
#include <unordered_set>

// Read-only views of collections that a client library keeps changing: they copy nothing, always show the current
// content, and keep it alive.
namespace Kelvane::CommonSdk {

namespace Detail {

// The item as text: trees as JSON, members of described enumerations by name.
std::string ItemText(const Value &item);
template <typename T>
std::string ItemText(const T &item) {
    if constexpr (std::is_enum_v<T>)
        return NameOf(item);
    else
        return Format("{0}", item);
}

// Returns text of the form "{a:1,b:2}".
template <typename Map>
std::string EntriesText(const Map &map) {
    std::vector<std::string> entries;
    for (const auto &[key, value] : map)
        entries.push_back(ItemText(key) + ':' + ItemText(value));
    return '{' + Join(",", entries) + '}';
}

}

// A view of a std::map or the like.
template <typename Map = Dictionary>
class ReadOnlyDictionary {
public:
    using Key = typename Map::key_type;
    using Mapped = typename Map::mapped_type;

    ReadOnlyDictionary(std::shared_ptr<const Map> dict = std::make_shared<Map>()) : dict(std::move(dict)) {}

    // Throws a MissingKeyError if the key is missing.
    const Mapped &operator[](const Key &key) const {
        if (const Mapped *value = TryGetValue(key))
            return *value;
        throw MissingKeyError("The key " + Detail::ItemText(key) + " is not in the dictionary");
    }
    // Returns null if the key is missing.
    const Mapped *TryGetValue(const Key &key) const {
        const auto found = dict->find(key);
        return found == dict->end() ? nullptr : &found->second;
    }
    bool ContainsKey(const Key &key) const { return dict->contains(key); }
    bool Contains(const Key &key, const Mapped &value) const { return ContainsKey(key) && (*this)[key] == value; }
    size_t Count() const { return dict->size(); }
    auto Keys() const { return std::views::keys(*dict); }
    auto Values() const { return std::views::values(*dict); }
    auto begin() const { return dict->begin(); }
    auto end() const { return dict->end(); }
    void CopyTo(std::span<std::pair<Key, Mapped>> array, size_t index) const {
        CopyItems(*dict, Count(), array, index);
    }
    static constexpr bool IsReadOnly() { return true; }

    const Map &Wrapped() const { return *dict; }
    std::string ToString() const { return Detail::EntriesText(*dict); }

private:
    std::shared_ptr<const Map> dict;
};

// A view of a Dictionary. Lists and dictionaries within it are not protected from changes.
template <>
class ReadOnlyDictionary<Dictionary> {
public:
    ReadOnlyDictionary(Dictionary dict = Dictionary()) : dict(dict ? std::move(dict) : Dictionary()) {}

    const Value &operator[](std::string_view key) const { return dict[key]; }
    const Value *TryGetValue(std::string_view key) const { return dict.Find(key); }
    bool ContainsKey(std::string_view key) const { return dict.Has(key); }
    bool Contains(std::string_view key, const Value &value) const { return dict.Has(key) && dict[key] == value; }
    size_t Count() const { return dict.Count(); }
    // Copies of the current keys and values.
    std::vector<std::string> Keys() const;
    std::vector<Value> Values() const;
    auto begin() const { return dict.begin(); }
    auto end() const { return dict.end(); }
    void CopyTo(std::span<std::pair<std::string, Value>> array, size_t index) const {
        CopyItems(dict, Count(), array, index);
    }
    static constexpr bool IsReadOnly() { return true; }

    // Returns a copy that can be changed, and that later changes of the original don't reach.
    Dictionary Copy() const { return Value(dict).Clone().AsDictionary(); }
    std::string ToString() const { return Detail::EntriesText(dict); }

private:
    template <typename>
    friend struct ReadOnlyDictionaryConverter;
    const Dictionary &Wrapped() const { return dict; }

    Dictionary dict;
};

template <typename Map>
struct ReadOnlyDictionaryConverter {
    using Field = ReadOnlyDictionary<Map>;
    using Plain = Map;

    static const Plain *Unwrap(const Field &view) { return &view.Wrapped(); }
    static Field Wrap(Plain plain) {
        if constexpr (std::same_as<Map, Dictionary>)
            return plain;
        else
            return Field(std::make_shared<Map>(std::move(plain)));
    }
};

// A view through which the set can also be changed, although IsReadOnly() returns true.
template <typename T>
class ReadOnlyHashSet {
public:
    using Set = std::unordered_set<T>;

    ReadOnlyHashSet(std::shared_ptr<Set> set = std::make_shared<Set>()) : set(std::move(set)) {}

    static constexpr bool IsReadOnly() { return true; }
    bool Contains(const T &item) const { return set->contains(item); }
    size_t Count() const { return set->size(); }
    auto begin() const { return set->cbegin(); }
    auto end() const { return set->cend(); }
    void CopyTo(std::span<T> array, size_t index = 0) const { CopyItems(*set, Count(), array, index); }

    // Nothing is locked here. Callers that need a common lock can choose it by SyncRoot, which is the same for all
    // views of a set.
    static constexpr bool IsSynchronized() { return false; }
    const void *SyncRoot() const { return set.get(); }

    // Both return whether the set has changed.
    bool Add(T item) { return set->insert(std::move(item)).second; }
    bool Remove(const T &item) { return set->erase(item) > 0; }
    void Clear() { set->clear(); }

    // Returns text of the form "{x,y}".
    std::string ToString() const {
        std::vector<std::string> items;
        for (const T &item : *set)
            items.push_back(Detail::ItemText(item));
        return '{' + Join(",", items) + '}';
    }

private:
    std::shared_ptr<Set> set;
};

}

template <typename Map>
struct Foundation::Detail::FieldKind<Kelvane::CommonSdk::ReadOnlyDictionary<Map>>
    : Kelvane::CommonSdk::CollectionConverter<Kelvane::CommonSdk::ReadOnlyDictionaryConverter<Map>>::Kind {};
