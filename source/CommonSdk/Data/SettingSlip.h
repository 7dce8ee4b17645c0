#pragma once

#include "Foundation/Value.h"

#include <functional>
#include <string>
#include <vector>

namespace Foundation {
class FieldType;
}

// Finds designers' settings that the game can't read, so that the others can still be used.
namespace Kelvane::CommonSdk {

struct SettingSlip {
    // Keys and list indices from the root of the settings.
    std::vector<std::string> path;
    // For example "expected a list, found a number".
    std::string problem;
    // Whether nothing reads the setting, so that it does no harm.
    bool isUnknown = false;
    // Whether the fault is deeper inside a setting, such as in one item of a list. The game ignores the faulty value
    // alone. It must not be removed, since later items of the list would move up.
    bool isInItem = false;

    // The path as text, such as "tasks[2].amount".
    std::string PathText() const;
    // The path and the problem; only the problem if that names the setting itself.
    std::string ToString() const;
    // The faulty value; null if it isn't there.
    Value ValueIn(const Value &settings) const;
    // Removes the faulty value from the settings. Returns false if it isn't there.
    bool TakeFrom(const Dictionary &settings) const;
};

// Checks an event's settings against what the model class of this name reads. Placeholders that the calendar replaces
// with numbers count as numbers.
using SettingsCheck = std::function<std::vector<SettingSlip>(std::string_view className, const Dictionary &settings)>;

// Returns the kind's name for messages, such as "a list" or "a number".
std::string_view NameOfKind(const Value &value);

// Reads the tree into the record as CommonSdk::Populate does, but goes on after a value that doesn't fit. Entries for
// which the record has no field are reported as unknown.
std::vector<SettingSlip> FindSlips(const FieldType &type, void *record, const Dictionary &tree);

// Finds changes that replace a setting with a value of another kind, in inner dictionaries, too. Null ("not set")
// always fits, and so does what the game can convert, such as the text "5" for a number.
std::vector<SettingSlip> FindOtherKinds(const Dictionary &settings, const Dictionary &changes);

}
