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

// How the editor shows a field.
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
    // Whether typed text takes effect only when the user has finished typing.
    bool Delayed = false;
};

// Marks a text or a list of texts with the name under which the editor knows the possible values.
struct ObjectEditorChoices {
    std::string_view Source;
};

enum class TimeSpanUnits : int32_t { Milliseconds, Seconds, Minutes, Hours };

// Marks a duration with the smallest and the largest unit shown.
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
// Marks a class with its groups of fields. A field names its group in ObjectEditorProperty.
using ObjectEditorGroups = std::vector<ObjectEditorGroup>;

// Marks a class whose fields are all in one group.
struct ObjectEditorClass {
    std::string_view Group;
};

}
