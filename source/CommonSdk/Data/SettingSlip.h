#pragma once

#include "Foundation/Value.h"

#include <functional>
#include <string>
#include <vector>

namespace Foundation {
class FieldType;
}

// What designers set from outside, and the game can't read. One wrong value must never cost more than itself.
namespace Kelvane::CommonSdk {

struct SettingSlip {
    // Keys and list indices from the root of the settings.
    std::vector<std::string> path;
    // "expected a list, found a number"
    std::string problem;
    // Nothing reads it, so it does no harm.
    bool isUnknown = false;
    // Below a setting, such as in a list whose places count: the game goes on without it, and nothing may be taken out.
    bool isInItem = false;

    // "tasks[2].amount"
    std::string PathText() const;
    // Behind the path, unless the problem names the setting itself.
    std::string ToString() const;
    // Null where it isn't there.
    Value ValueIn(const Value &settings) const;
    // Takes it out of the settings. False where it isn't there.
    bool TakeFrom(const Dictionary &settings) const;
};

// Knows what the model of that class reads of an event's settings. The marks that the calendar puts numbers in place of
// count as such.
using SettingsCheck = std::function<std::vector<SettingSlip>(std::string_view className, const Dictionary &settings)>;

// "a list", "a number"
std::string_view NameOfKind(const Value &value);

// Reads the tree into the record as CommonSdk::Populate does, but goes on behind what doesn't fit. What the record has
// no field for is unknown.
std::vector<SettingSlip> FindSlips(const FieldType &type, void *record, const Dictionary &tree);

// What has another kind in the changes than in the settings over which they are laid, dictionaries in depth. Null
// stands for "not set". What the game converts is no other kind: numbers, flags, and texts that read as one.
std::vector<SettingSlip> FindOtherKinds(const Dictionary &settings, const Dictionary &changes);

}
