/*
 * Looks up keys in one dictionary, and turns values into texts, enumeration numbers and set
 * members for the templates in the header. Lookups go through Find, which also notes the key in
 * the ConfigKeyWatch of the current thread, if there is one. UnaskedKeys later compares these
 * notes with the tree.
 */
#include "Engine/Services/Configuration/ConfigReader.h"

#include "CommonSdk/Data/Members.h"
#include "Foundation/Format.h"
#include "Foundation/Suggestions.h"
#include "Foundation/Text.h"
#include "Foundation/Types.h"

namespace Norvex {

using Kelvane::CommonSdk::SettingSlip;

static thread_local ConfigKeyWatch *keyWatch = nullptr;

const Value *ConfigReader::Find(std::string_view key) const {
    if (!dictionary)
        return nullptr;
    // An empty dictionary has no first value to identify it by, and no keys that could be
    // misspelt.
    if (keyWatch && !dictionary.IsEmpty())
        keyWatch->asked[&(*dictionary.begin()).value].emplace(key);
    return dictionary.Find(key);
}

ConfigReader ConfigReader::Section(std::string_view key) const {
    const Value *value = Find(key);
    return ConfigReader(value ? *value : Value());
}

const Value &ConfigReader::Required(std::string_view key) const {
    const Value *value = Find(key);
    if (!value)
        throw MissingKeyError(Format("The configuration lacks the key \"{0}\"", key));
    return *value;
}

const ConfigReader &ConfigReader::ReadWith(std::string_view key, const std::function<void(const Value &)> &read) const {
    if (const Value *value = Find(key))
        read(*value);
    return *this;
}

const ConfigReader &ConfigReader::ReadSpeed(std::string_view key, float &field) const {
    // Read into a copy, so that a value of 0 or less never reaches the field: 3 stays 3 if the key
    // holds -1.
    float speed = field;
    Read(key, speed);
    if (speed > 0)
        field = speed;
    return *this;
}

std::string ConfigReader::TextOf(const Value &value, As form) {
    if ((form == As::TextOnly && !value.IsText()) || (form == As::ConvertedText && value.IsNull()))
        return {};
    if (value.IsNull())
        throw CastError("The configuration has null where a text must be");
    return Convert<std::string>(value);
}

std::optional<int32_t> ConfigReader::MemberOf(const std::type_info &enumeration, const Value &value, As form) {
    const std::string text = TextOf(value, form);
    for (const EnumType::Item &item : EnumType::Of(enumeration).Items()) {
        if (form == As::ExactName ? item.name == text : EqualsIgnoringCase(item.name, text))
            return item.number;
    }
    // The number isn't checked against the members. An unknown name gives no value, and Into then
    // keeps the field.
    return TryParse<int32_t>(text);
}

List ConfigReader::MembersOfSet(const Value &value) {
    if (value.IsList())
        return value.AsList();
    const List members;
    for (const auto &[name, isMember] : value.AsDictionary()) {
        if (To<bool>(isMember))
            members.Add(name);
    }
    return members;
}

// Use only one watch per thread at a time, since the destructor sets the pointer to null.
ConfigKeyWatch::ConfigKeyWatch() { keyWatch = this; }
ConfigKeyWatch::~ConfigKeyWatch() { keyWatch = nullptr; }

// The tree must be the one that was read, not a clone, whose values have other addresses.
std::vector<SettingSlip> ConfigKeyWatch::UnaskedKeys(const Value &tree) const {
    std::vector<SettingSlip> unasked;
    const bool isRead = tree.IsDictionary() && !tree.AsDictionary().IsEmpty();
    const auto known = isRead ? asked.find(&(*tree.AsDictionary().begin()).value) : asked.end();
    Kelvane::CommonSdk::ForEachMember(tree, [&](std::string_view key, const Value &member) {
        if (known != asked.end() && !known->second.contains(key)) {
            const std::string suggestion = SuggestionFrom(known->second, key);
            unasked.push_back({{std::string(key)}, Format("Nothing reads \"{0}\"{1}", key, suggestion), true});
            return;
        }
        for (SettingSlip &slip : UnaskedKeys(member)) {
            // The inner path starts below this member, so the key goes in front: "numbr" becomes
            // "leagues", "numbr", and one level up "clubs", "leagues", "numbr".
            slip.path.emplace(slip.path.begin(), key);
            unasked.push_back(std::move(slip));
        }
    });
    return unasked;
}

}
