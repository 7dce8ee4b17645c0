/*
 * Converts a sorted map to and from two parallel lists, in which a key and its value share an
 * index. Writing follows the order of the map's keys, and reading copes with missing lists, too
 * few values and repeated keys.
 */
#pragma once

#include "Foundation/Conversion.h"

#include <map>
#include <string>

namespace Norvex {

// A map that is stored in files as two lists: { "keys": ["a", "b"], "values": [1, 2] }. A key without a value gets an
// empty one. GenerateUniqueKey renames duplicate keys.
template <typename TKey, typename TValue, TKey (*GenerateUniqueKey)(const TKey &taken)>
class SerializableDictionary : public std::map<TKey, TValue> {
public:
    using std::map<TKey, TValue>::map;

    Value ToValue() const {
        List keys, values;
        for (const auto &[key, value] : *this) {
            keys.Add(key);
            values.Add(value);
        }
        return Dictionary{{"keys", keys}, {"values", values}};
    }
    // Null data gives an empty map. The number of keys decides how many entries are read, so
    // surplus values are ignored.
    static SerializableDictionary FromValue(const Value &stored) {
        const List keys = ListIn(stored, "keys"), values = ListIn(stored, "values");
        SerializableDictionary dictionary;
        for (int i = 0; i < int(keys.Count()); ++i) {
            TKey key = Convert<TKey>(keys[i]);
            // A renamed key is checked again: with UniqueStringKey, "a", "a", "a" become "a",
            // "a(1)" and "a(1)(1)". GenerateUniqueKey must reach a free key after some number of
            // calls, or the loop doesn't end.
            while (dictionary.contains(key))
                key = GenerateUniqueKey(key);
            dictionary.emplace(key, i < int(values.Count()) ? Convert<TValue>(values[i]) : TValue());
        }
        return dictionary;
    }

private:
    // A list that is absent or null is read as empty, so the caller needs no checks of its own.
    static List ListIn(const Value &stored, std::string_view name) {
        const Value *list = stored.IsNull() ? nullptr : stored.AsDictionary().Find(name);
        return list && !list->IsNull() ? list->AsList() : List();
    }
};

inline std::string UniqueStringKey(const std::string &taken) { return taken + "(1)"; }

template <typename TValue>
using SerializableStringKeyDictionary = SerializableDictionary<std::string, TValue, &UniqueStringKey>;

}
