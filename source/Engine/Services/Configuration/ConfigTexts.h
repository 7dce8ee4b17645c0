#pragma once

#include "Engine/Services/Configuration/ConfigReader.h"

// Reading texts of the configuration. Numbers and truth values give their own text, and null an empty one.
namespace Norvex {

inline std::string ConfigText(const Value &value) { return value.IsNull() ? "" : Convert<std::string>(value); }

// Only a key that is present changes the field.
inline void ReadText(const ConfigReader &reader, std::string_view key, std::string &field) {
    if (const Value *value = reader.Find(key))
        field = ConfigText(*value);
}

// Empty where the key holds no dictionary.
inline std::map<std::string, std::string> TextsUnder(const ConfigReader &reader, std::string_view key) {
    std::map<std::string, std::string> texts;
    if (const Value *entries = reader.Find(key); entries && entries->IsDictionary())
        for (const auto &[name, value] : entries->AsDictionary())
            texts.emplace(name, ConfigText(value));
    return texts;
}

}
