#pragma once

#include "Foundation/Lenient.h"

#include <optional>
#include <string>

namespace LevelEditor {

// All settings of the user as an older version has stored them. Each part of the workbench takes over its own settings.
// Empty if there are none, or if they were taken over before.
class LegacyUserSettings {
public:
    LegacyUserSettings();

    explicit operator bool() const { return bool(members); }
    // The fallback is for values that are missing or of another type.
    template <typename T>
    T Read(std::string_view key, T fallback) const {
        return Lenient<T>(members, key).value_or(fallback);
    }
    const Value *Find(std::string_view key) const { return members ? members.Find(key) : nullptr; }

private:
    Dictionary members = nullptr;
};

// The device of a user who has chosen none.
std::string InitialDevice();

}
