#pragma once

#include <cstdint>
#include <limits>
#include <string_view>
#include <vector>

// Marks that tell a settings editor how to show a record.
namespace Kelvane::CommonSdk {

struct ObjectEditor {
    static constexpr std::string_view DefaultGroup = "";
};

// On a field.
struct ObjectEditorProperty {
    std::string_view Group = ObjectEditor::DefaultGroup;
    std::string_view Label;
    std::string_view Tooltip;
    int32_t Order = 0;
    int32_t FieldWidth = 0;
    double MinValue = std::numeric_limits<double>::lowest();
    double MaxValue = std::numeric_limits<double>::max();
    bool Hide = false;
    bool ReadOnly = false;
    bool CustomRenderer = false;
    // What is typed counts only when it is complete.
    bool Delayed = false;
};

// On a text, or on a list of them: the name under which the editor knows what may stand there.
struct ObjectEditorChoices {
    std::string_view Source;
};

enum class TimeSpanUnits : int32_t { Milliseconds, Seconds, Minutes, Hours };

// On a duration: the smallest and the largest unit that are shown.
struct TimeSpanEditorProperty {
    TimeSpanUnits Lower = TimeSpanUnits::Milliseconds;
    TimeSpanUnits Upper = TimeSpanUnits::Hours;
};

struct ObjectEditorGroup {
    std::string_view Name = ObjectEditor::DefaultGroup;
    std::string_view Label;
    std::string_view Info;
    int32_t Order = 0;
    bool IsDefault = false;
};
// On a class: the groups that its fields name.
using ObjectEditorGroups = std::vector<ObjectEditorGroup>;

// On a class: the one group of all its fields.
struct ObjectEditorClass {
    std::string_view Group;
};

}
