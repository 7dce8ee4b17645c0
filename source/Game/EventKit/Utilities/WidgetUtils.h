#pragma once

#include "Game/UI/DebugTools/DebugForm.h"

#include "Foundation/FieldType.h"

namespace Tarrowby {

class BaseTBQuestModel;

// Rows for testers that are made from what an object says of itself.
struct WidgetUtils {
    // The object as it is now; none once it has gone.
    using Source = std::function<Instance()>;
    // Where there is none, the value can only be read.
    using Writer = std::function<void(const Value &value)>;

    // One for each member that carries a WidgetDebuggableAttribute: first the properties, then the fields, then the
    // operations, and of each the class's own before those of its bases.
    static void AddDebuggableControlsForObject(const DebugForm &parent, const Source &object);
    static void AddControlForProperty(const DebugForm &parent, const Source &object, const Property &property,
                                      bool isReadOnly, const std::string &label);
    static void AddControlForField(const DebugForm &parent, const Source &object, const Field &field, bool isReadOnly,
                                   const std::string &label);
    // Only for an operation without parameters.
    static void AddControlForMethod(const DebugForm &parent, const Source &object, const Method &method,
                                    const std::string &label);
    // For a flag, a whole number, a float or a text. Other values have no control, nor has none.
    static void AddControlForValue(const DebugForm &parent, const std::string &label,
                                   const std::function<Value()> &read, const Writer &write);

    // When the quest comes again, folded away at first.
    static void AddQuestRecurrenceDataFoldout(const DebugForm &parent, const BaseTBQuestModel *quest,
                                              std::string_view title = "Recurrence Data");
};

}
