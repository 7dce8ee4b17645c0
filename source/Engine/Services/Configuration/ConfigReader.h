#pragma once

// Reading the live configuration into roots
//
// A root, and every record in it, has public fields with default values, and a function that reads each key with one
// line:
//
//     void ClubsConfig::FromObject(const Value &value) {
//         const ClubsConfig defaults;
//         ConfigReader(value)
//             .Read("maxMembers", maxMembers)
//             .Read("motto", motto, As::ConvertedText)
//             .Read("leagues", leagues)                           // a list of records, each with its FromObject
//             .ReadDefaulted("joinDelay", joinDelay, defaults.joinDelay);
//     }
//
// A missing key leaves its field unchanged, and a value that is not a dictionary changes nothing at all. A value that
// can't be converted throws an error; by then, only the fields before it have been read.
//
// The rule for each value depends on the field's type:
//
//     number, bool           converted, also from a text; null is 0 and false
//     std::string            the own text of a text, number or bool; null fails (see As)
//     described enumeration  by name in any letter case, or by number; an unknown name changes nothing
//     record                 replaced by a new one, which then reads the value, whatever that is; also in a
//                            std::optional or std::shared_ptr
//     std::optional          like the type that it contains; empty until the key has been read
//     std::vector            rebuilt from a list; anything else changes nothing
//     ConfigMap, std::map    rebuilt from a dictionary, likewise; keys are texts or whole numbers
//     std::set               rebuilt from a list, or from the keys of a dictionary that are true
//     Value                  kept as it is; List and Dictionary only from a value of their own type

#include "Engine/Services/Configuration/ConfigMap.h"

#include "CommonSdk/Data/SettingSlip.h"
#include "Foundation/Conversion.h"

#include <functional>
#include <map>
#include <memory>
#include <set>

namespace Norvex {

// How the texts of a field are read, also those in its lists and maps.
enum class As {
    OwnText,
    // Like OwnText, but null is read as an empty text.
    ConvertedText,
    // Null, and everything else that is no text, is read as an empty text.
    TextOnly,
    // For enumerations: upper and lower case must match.
    ExactName
};

class ConfigReader {
public:
    explicit ConfigReader(const Value &value) : dictionary(value.IsDictionary() ? value.AsDictionary() : nullptr) {}

    explicit operator bool() const { return bool(dictionary); }
    // Returns null if the key is missing.
    const Value *Find(std::string_view key) const;
    ConfigReader Section(std::string_view key) const;

    template <typename T>
    const ConfigReader &Read(std::string_view key, T &field, As form = As::OwnText) const {
        if (const Value *value = Find(key))
            Into(*value, field, form);
        return *this;
    }

    // --- Special ways to read ---

    // Reads a field that has two keys. If both exist, the value under secondKey counts.
    template <typename T>
    const ConfigReader &ReadEither(std::string_view key, std::string_view secondKey, T &field) const {
        return Read(key, field).Read(secondKey, field);
    }
    // Throws if the key is missing.
    template <typename T>
    const ConfigReader &ReadRequired(std::string_view key, T &field, As form = As::OwnText) const {
        Into(Required(key), field, form);
        return *this;
    }
    // Never throws: the field gets the default if the key is missing or its value can't be converted. Null also gives
    // the default for a number or bool. The overload without a default keeps the field's current value.
    template <typename T>
    const ConfigReader &ReadDefaulted(std::string_view key, T &field, const std::type_identity_t<T> &otherwise) const {
        if (!dictionary)
            return *this;
        const Value *value = Find(key);
        if (value && value->IsNull() && !std::is_scalar_v<T>)
            field = T();
        else
            field = value ? TryConvert<T>(*value).value_or(otherwise) : otherwise;
        return *this;
    }
    template <typename T>
    const ConfigReader &ReadDefaulted(std::string_view key, T &field) const {
        return ReadDefaulted(key, field, field);
    }
    // Reads into the existing record, which keeps the fields that the value doesn't name.
    template <typename Record>
    const ConfigReader &ReadInPlace(std::string_view key, Record &record) const {
        if (const Value *value = Find(key))
            record.FromObject(*value);
        return *this;
    }
    // Clears the field first, even if the key is missing.
    template <typename T>
    const ConfigReader &ReadAnew(std::string_view key, T &field, As form = As::OwnText) const {
        if (dictionary)
            field = T();
        return Read(key, field, form);
    }
    // For a key that needs code of its own. The function is not called if the key is missing.
    const ConfigReader &ReadWith(std::string_view key, const std::function<void(const Value &)> &read) const;
    // Ignores speeds of 0 and less, with which nothing would ever arrive.
    const ConfigReader &ReadSpeed(std::string_view key, float &field) const;

    // Reads a value into the field, as Read does with the value of a key.
    template <typename T>
    static void Into(const Value &value, T &field, As form = As::OwnText);
    template <typename T>
    static T To(const Value &value, As form = As::OwnText) {
        T result{};
        Into(value, result, form);
        return result;
    }

private:
    const Value &Required(std::string_view key) const;
    static std::string TextOf(const Value &value, As form);
    static std::optional<int32_t> MemberOf(const std::type_info &enumeration, const Value &value, As form);
    // Returns the items of a list, or the keys of a dictionary whose values are true.
    static List MembersOfSet(const Value &value);

    Dictionary dictionary;
};

template <typename T>
void ConfigReader::Into(const Value &value, T &field, As form) {
    if constexpr (std::same_as<T, std::string>) {
        field = TextOf(value, form);
    } else if constexpr (std::is_enum_v<T>) {
        if (const std::optional<int32_t> number = MemberOf(typeid(T), value, form))
            field = static_cast<T>(*number);
    } else if constexpr (PlainValue<T>) {
        field = value.IsNull() ? T() : Convert<T>(value);
    } else if constexpr (std::same_as<T, Value>) {
        field = value;
    } else if constexpr (std::same_as<T, List> || std::same_as<T, Dictionary>) {
        if (std::same_as<T, List> ? value.IsList() : value.IsDictionary())
            field = Convert<T>(value);
    } else if constexpr (requires { field.FromObject(value); }) {
        field = T();
        field.FromObject(value);
    } else if constexpr (requires { typename T::element_type; }) {
        const auto record = std::make_shared<std::remove_const_t<typename T::element_type>>();
        field = record;
        record->FromObject(value);
    } else if constexpr (requires { field.emplace().FromObject(value); }) {
        field.emplace().FromObject(value);
    } else if constexpr (requires { field.has_value(); }) {
        using Held = typename T::value_type;
        if (value.IsList() || !requires(Held list) { list.emplace_back(); })
            field = To<Held>(value, form);
    } else if constexpr (requires { typename T::mapped_type; }) {
        if (!value.IsDictionary())
            return;
        field.clear();
        for (const auto &[name, entry] : value.AsDictionary()) {
            const auto key = Convert<typename T::key_type>(Value(name));
            field[key] = To<typename T::mapped_type>(entry, form);
        }
    } else if constexpr (requires { typename T::key_type; }) {
        if (!value.IsList() && !value.IsDictionary())
            return;
        field.clear();
        for (const Value &member : MembersOfSet(value))
            field.insert(To<typename T::key_type>(member, form));
    } else {
        if (!value.IsList())
            return;
        field.clear();
        for (const Value &item : value.AsList())
            field.push_back(To<typename T::value_type>(item, form));
    }
}

// Finds misspelt keys: while this exists, it notes which keys the readers on its thread ask for.
class ConfigKeyWatch {
public:
    ConfigKeyWatch();
    ~ConfigKeyWatch();

    // Returns a message for each key of the tree that no reader has asked for, such as 'Nothing reads "numbr"; did you
    // mean "number"?'. Trees that are stored without being read are left out.
    std::vector<Kelvane::CommonSdk::SettingSlip> UnaskedKeys(const Value &tree) const;

private:
    friend class ConfigReader;

    // The keys that were asked for in each dictionary, which is identified by the address of its first value.
    std::map<const Value *, std::set<std::string, std::less<>>> asked;
};

}
