#pragma once

#include "Foundation/Conversion.h"

// Reads a key that may be missing, of a dictionary that may be none. They take plain keys and never fail: what comes
// from a server or a file must be answered whatever it holds.
namespace Foundation {

// Null where the dictionary is none or lacks the key.
inline Value ValueAt(const Dictionary &dictionary, std::string_view key) {
    const Value *value = dictionary ? dictionary.Find(key) : nullptr;
    return value ? *value : Value();
}

// None for anything but a dictionary.
inline Dictionary DictionaryAt(const Dictionary &dictionary, std::string_view key) {
    const Value value = ValueAt(dictionary, key);
    return value.IsDictionary() ? value.AsDictionary() : nullptr;
}

// None for what is missing, null, or does not convert.
template <typename T>
std::optional<T> Lenient(const Dictionary &dictionary, std::string_view key) {
    const Value value = ValueAt(dictionary, key);
    return value.IsNull() ? std::nullopt : TryConvert<T>(value);
}

}
