#pragma once

#include "Foundation/Conversion.h"

// These functions read a key that may be missing, from a dictionary that may be null. They take plain keys and never
// fail, since data from servers and files may hold anything.
namespace Foundation {

// Null if the dictionary is null or lacks the key.
inline Value ValueAt(const Dictionary &dictionary, std::string_view key) {
    const Value *value = dictionary ? dictionary.Find(key) : nullptr;
    return value ? *value : Value();
}

// Null if the value is anything but a dictionary.
inline Dictionary DictionaryAt(const Dictionary &dictionary, std::string_view key) {
    const Value value = ValueAt(dictionary, key);
    return value.IsDictionary() ? value.AsDictionary() : nullptr;
}

// Returns nullopt if the value is missing, null, or doesn't convert.
template <typename T>
std::optional<T> Lenient(const Dictionary &dictionary, std::string_view key) {
    const Value value = ValueAt(dictionary, key);
    return value.IsNull() ? std::nullopt : TryConvert<T>(value);
}

}
