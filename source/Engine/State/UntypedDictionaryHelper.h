#pragma once

#include "Foundation/Lenient.h"
#include "Foundation/Numbers.h"

#include <span>

namespace Norvex {

// Reads and writes the dictionaries of the player's state by key. Values are converted if possible (see Conversion.h).
// Reading never throws: if a value is missing or can't be converted, the default is returned. Nothing here saves the
// state.
class UntypedDictionaryHelper {
public:
    using KeyPath = std::span<const std::string>;

    // Returns the value. A stored null becomes an empty text, a null list or dictionary, or, for numbers and bool, the
    // default.
    template <typename T>
    static T Get(const Dictionary &dict, std::string_view key, const std::type_identity_t<T> &defaultValue,
                 bool setDefaultIfNotPresent = false) {
        const Value *value = dict ? dict.Find(key) : nullptr;
        if (!value) {
            if (dict && setDefaultIfNotPresent)
                dict.Set(key, defaultValue);
            return defaultValue;
        }
        if constexpr (std::same_as<T, std::string>)
            if (value->IsNull())
                return {};
        return TryConvert<T>(*value).value_or(defaultValue);
    }
    template <typename T>
    static std::optional<T> TryGet(const Dictionary &dict, std::string_view key) {
        return Lenient<T>(dict, key);
    }
    // Stores the value with its type. Does nothing if the dictionary is null.
    static void Set(const Dictionary &dict, std::string_view key, Value value) {
        if (dict)
            dict.Set(key, std::move(value));
    }

    // Read or write in a dictionary one or two levels down; writing creates missing dictionaries.
    template <typename T>
    static T GetAtPath(const Dictionary &dict, std::string_view firstDictKey, std::string_view secondDictKey,
                       const std::type_identity_t<T> &defaultValue) {
        return Get<T>(GetSubDictionary(dict, firstDictKey, false), secondDictKey, defaultValue);
    }
    static void SetAtPath(const Dictionary &dict, std::string_view firstDictKey, std::string_view secondDictKey,
                          Value value) {
        GetSubDictionary(dict, firstDictKey, true).Set(secondDictKey, std::move(value));
    }
    static void SetAtPath(const Dictionary &dict, std::string_view firstDictKey, std::string_view secondDictKey,
                          std::string_view key, Value value) {
        SetAtPath(GetSubDictionary(dict, firstDictKey, true), secondDictKey, key, std::move(value));
    }

    // A flag that is stored as the 32-bit integer 1 or 0. Any other number is false.
    static bool GetIntBool(const Dictionary &dict, std::string_view key, bool defaultValue,
                           bool setDefaultIfNotPresent = false) {
        return Get<int32_t>(dict, key, defaultValue, setDefaultIfNotPresent) == 1;
    }
    static void SetIntBool(const Dictionary &dict, std::string_view key, bool value) { Set(dict, key, int32_t(value)); }

    // Returns the dictionary under the key. If there is none, createIfNotPresent creates it, in place of any other
    // value; otherwise null is returned.
    static Dictionary GetSubDictionary(const Dictionary &dict, std::string_view key, bool createIfNotPresent);
    static Dictionary GetSubDictionary(const Dictionary &dict, KeyPath keyPath, bool createIfNotPresent);
    static Dictionary GetSubSubDictionary(const Dictionary &dict, std::string_view baseKey, std::string_view subKey,
                                          bool createSecondDictIfNotPresent, bool createFirstDictIfNotPresent);
    // Like GetSubDictionary, for a list.
    static List GetList(const Dictionary &dict, std::string_view key, bool createIfNotPresent);

    // Creates the dictionary if it is missing. Without a key, returns the given dictionary itself.
    static Dictionary GetDictionaryToWrap(const Dictionary &dictionary, const std::optional<std::string> &key) {
        return key ? GetSubDictionary(dictionary, *key, true) : dictionary;
    }
    static Dictionary GetDictionaryToWrap(const Dictionary &dictionary, KeyPath keyPath) {
        return GetSubDictionary(dictionary, keyPath, true);
    }
};

// Returns the value if it has the type T, or else null. A number of another width is accepted, too, if it fits, since
// files have only 64-bit integers and doubles.
template <typename T>
std::optional<T> ReadExactly(const Value &value) {
    if constexpr (Number<T>)
        return value.IsInteger() || (std::floating_point<T> && value.IsNumber()) ? TryConvert<T>(value) : std::nullopt;
    else if constexpr (std::same_as<T, bool>)
        return value.Is<bool>() ? std::optional(value.Get<bool>()) : std::nullopt;
    else if constexpr (std::same_as<T, std::string>)
        return value.IsText() || value.IsNull() ? std::optional(value.IsNull() ? "" : Convert<T>(value)) : std::nullopt;
    else
        return TryConvert<T>(value);
}

}
