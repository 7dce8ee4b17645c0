#pragma once

#include "Foundation/Lenient.h"
#include "Foundation/Numbers.h"

#include <span>

namespace Norvex {

// Reads and writes the dictionaries of the player's state by key. Reads convert where they can (see Conversion.h) and
// never fail: what is missing or does not convert reads as the default. Nothing here saves anything.
class UntypedDictionaryHelper {
public:
    using KeyPath = std::span<const std::string>;

    // A stored null reads as none or an empty text where the type has one, else as the default.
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
    // The value keeps its kind. Without a dictionary nothing happens.
    static void Set(const Dictionary &dict, std::string_view key, Value value) {
        if (dict)
            dict.Set(key, std::move(value));
    }

    // The same in a dictionary one level down, or two; setting makes what is missing on the way.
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

    // The dictionary under the key. Where there is none, a new one takes the place of whatever is there, if that is
    // wanted; else the answer is none.
    static Dictionary GetSubDictionary(const Dictionary &dict, std::string_view key, bool createIfNotPresent);
    static Dictionary GetSubDictionary(const Dictionary &dict, KeyPath keyPath, bool createIfNotPresent);
    static Dictionary GetSubSubDictionary(const Dictionary &dict, std::string_view baseKey, std::string_view subKey,
                                          bool createSecondDictIfNotPresent, bool createFirstDictIfNotPresent);
    // The same for a list.
    static List GetList(const Dictionary &dict, std::string_view key, bool createIfNotPresent);

    // Made where it is missing. Without a key it is the dictionary itself.
    static Dictionary GetDictionaryToWrap(const Dictionary &dictionary, const std::optional<std::string> &key) {
        return key ? GetSubDictionary(dictionary, *key, true) : dictionary;
    }
    static Dictionary GetDictionaryToWrap(const Dictionary &dictionary, KeyPath keyPath) {
        return GetSubDictionary(dictionary, keyPath, true);
    }
};

// For those who know the kind under which a value was stored. Its text keeps only 64-bit integers and doubles, so a
// number of another width is taken too if it fits. None for any other kind.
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
