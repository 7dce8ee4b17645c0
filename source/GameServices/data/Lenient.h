#pragma once

#include "Foundation/Conversion.h"

// Reads for what comes from a server and must be answered whatever it holds. They take plain keys and never fail.
namespace gs::data {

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
