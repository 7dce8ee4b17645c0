#pragma once

// How a root is read
//
// A root, and every record in it, is its public fields with their defaults and one chain with a line for each key:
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
// Only a key that is present changes its field, and a value that is no dictionary changes nothing at all. What does not
// convert throws and so ends the reading: the fields before it have their new values, the others their old ones.
//
// The field's type chooses the rule:
//
//     number, bool           converted, also from a text; null is 0 and false
//     std::string            the own text of a text, number or bool; null fails (see As)
//     described enumeration  by name in any letter case, or by number; an unknown name changes nothing
//     record                 made anew and then read, whatever the value is; also in a std::optional or std::shared_ptr
//     std::optional          as what it holds: none until its key was there
//     std::vector            rebuilt from a list; anything else changes nothing
//     ConfigMap, std::map    rebuilt from a dictionary, likewise; keys are texts or whole numbers
//     std::set               rebuilt from a list, or from the keys of a dictionary that are true
//     Value                  kept as it is; List and Dictionary only from their kind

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
    // Null is the empty text.
    ConvertedText,
    // So is everything but a text.
    TextOnly,
    // For enumerations: the letter case counts.
    ExactName
};

class ConfigReader {
public:
    explicit ConfigReader(const Value &value) : dictionary(value.IsDictionary() ? value.AsDictionary() : nullptr) {}

    explicit operator bool() const { return bool(dictionary); }
    // None where the key is missing.
    const Value *Find(std::string_view key) const;
    ConfigReader Section(std::string_view key) const;

    template <typename T>
    const ConfigReader &Read(std::string_view key, T &field, As form = As::OwnText) const {
        if (const Value *value = Find(key))
            Into(*value, field, form);
        return *this;
    }

    // The departures from that

    // A second key for one field, which holds where both are there.
    template <typename T>
    const ConfigReader &ReadEither(std::string_view key, std::string_view secondKey, T &field) const {
        return Read(key, field).Read(secondKey, field);
    }
    // A missing key fails.
    template <typename T>
    const ConfigReader &ReadRequired(std::string_view key, T &field, As form = As::OwnText) const {
        Into(Required(key), field, form);
        return *this;
    }
    // Never fails: the field gets the default where the key is missing or the value does not convert, and so does a
    // number or bool for null. In a record that was just made, the field is its own default.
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
    // The record lives as long as its root, and keeps what the value doesn't name.
    template <typename Record>
    const ConfigReader &ReadInPlace(std::string_view key, Record &record) const {
        if (const Value *value = Find(key))
            record.FromObject(*value);
        return *this;
    }
    // Emptied at every reading, also where the key is missing.
    template <typename T>
    const ConfigReader &ReadAnew(std::string_view key, T &field, As form = As::OwnText) const {
        if (dictionary)
            field = T();
        return Read(key, field, form);
    }
    // For a key with logic of its own, at its place in the chain. It is not called for a missing key.
    const ConfigReader &ReadWith(std::string_view key, const std::function<void(const Value &)> &read) const;
    // What moves at a speed of 0 would never arrive: only values above it count.
    const ConfigReader &ReadSpeed(std::string_view key, float &field) const;

    // The rules for a value by itself, such as that of a root which is a list.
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
    // The items of a list, or the keys of a dictionary that are true.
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

// Finds misspelt keys: while it lives, it notes what the readers of its thread ask for.
class ConfigKeyWatch {
public:
    ConfigKeyWatch();
    ~ConfigKeyWatch();

    // The keys that a reader has passed over, in a tree that was read meanwhile, such as 'Nothing reads "numbr"; did
    // you mean "number"?'. Trees that are kept as they are have no reader yet.
    std::vector<Kelvane::CommonSdk::SettingSlip> UnaskedKeys(const Value &tree) const;

private:
    friend class ConfigReader;

    // What was asked for, by the first value of each dictionary.
    std::map<const Value *, std::set<std::string, std::less<>>> asked;
};

}
