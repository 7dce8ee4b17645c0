#pragma once

#include "Foundation/Conversion.h"

#include <map>

namespace Norvex {

// Reads the fields of one dictionary of the configuration. Only a key that is present changes its field; null stands
// for 0 and false. What does not convert throws, and the fields read before keep their new values. Any other value than
// a dictionary reads as one without keys.
//
//     ConfigReader(value).Read("speed", speed).Read("enabled", enabled);
class ConfigReader {
public:
    explicit ConfigReader(const Value &value) : dictionary(nullptr) {
        if (value.IsDictionary())
            dictionary = value.AsDictionary();
    }

    explicit operator bool() const { return bool(dictionary); }
    // None where the key is missing.
    const Value *Find(std::string_view key) const { return dictionary ? dictionary.Find(key) : nullptr; }

    template <PlainValue T>
    const ConfigReader &Read(std::string_view key, T &field) const {
        if (const Value *value = Find(key))
            field = To<T>(*value);
        return *this;
    }
    // What moves at a speed of 0 would never arrive: only values above it count.
    const ConfigReader &ReadSpeed(std::string_view key, float &field) const {
        float speed = field;
        Read(key, speed);
        if (speed > 0)
            field = speed;
        return *this;
    }
    // Begins anew at every reading, also where the key is missing.
    template <PlainValue T>
    const ConfigReader &Read(std::string_view key, std::map<std::string, T> &field) const {
        field.clear();
        if (const Dictionary entries = Section(key).dictionary)
            for (const auto &[name, value] : entries)
                field[std::string(name)] = To<T>(value);
        return *this;
    }
    ConfigReader Section(std::string_view key) const {
        const Value *value = Find(key);
        return ConfigReader(value ? *value : Value());
    }

    template <PlainValue T>
    static T To(const Value &value) {
        return value.IsNull() ? T() : Convert<T>(value);
    }

private:
    Dictionary dictionary;
};

}
