#pragma once

#include "Game/UI/DebugTools/DebugForm.h"

#include "Foundation/FieldType.h"

namespace Tarrowby {

class BaseTBQuestModel;

// Lets testers see and change an object's members in a DebugForm.
struct WidgetUtils {
    // Returns the object; null once it is gone.
    using Source = std::function<Instance()>;
    // Changes the value. If null, the value can only be read.
    using Writer = std::function<void(const Value &value)>;

    // Adds a row for each member with a WidgetDebuggableAttribute: first properties, then fields, then methods. Within
    // each kind, the class's own members come before inherited ones.
    static void AddDebuggableControlsForObject(const DebugForm &parent, const Source &object);
    static void AddControlForProperty(const DebugForm &parent, const Source &object, const Property &property,
                                      bool isReadOnly, const std::string &label);
    static void AddControlForField(const DebugForm &parent, const Source &object, const Field &field, bool isReadOnly,
                                   const std::string &label);
    // Adds a button that calls the method. Adds nothing if the method has parameters.
    static void AddControlForMethod(const DebugForm &parent, const Source &object, const Method &method,
                                    const std::string &label);
    // Adds a control for a flag, a whole number, a float or a text. Adds nothing for null or other values.
    static void AddControlForValue(const DebugForm &parent, const std::string &label,
                                   const std::function<Value()> &read, const Writer &write);

    // Adds the times at which the quest recurs, folded away at first.
    static void AddQuestRecurrenceDataFoldout(const DebugForm &parent, const BaseTBQuestModel *quest,
                                              std::string_view title = "Recurrence Data");
};

}
