#pragma once

#include <string>

namespace Norvex {

// Marks a member of a described class for which the debug menu shows a control:
//
//     type.Field<&Wallet::coins>("coins", WidgetDebuggableAttribute{.Label = "Coins"})
struct WidgetDebuggableAttribute {
    bool ReadOnly = false;
    // If empty, the member's name is used.
    std::string Label;
};

}
