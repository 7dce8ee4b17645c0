#pragma once

#include "Foundation/Lenient.h"

#include <optional>
#include <string>

namespace LevelEditor {

// What an older version has stored of all the user's settings together, for each part to take over its own. None where
// there is nothing, or it was taken over before.
class LegacyUserSettings {
public:
    LegacyUserSettings();

    explicit operator bool() const { return bool(members); }
    // What is missing or of another kind becomes the fallback.
    template <typename T>
    T Read(std::string_view key, T fallback) const {
        return Lenient<T>(members, key).value_or(fallback);
    }
    const Value *Find(std::string_view key) const { return members ? members.Find(key) : nullptr; }

private:
    Dictionary members = nullptr;
};

// That of a user who has chosen none.
std::string InitialDevice();

}
