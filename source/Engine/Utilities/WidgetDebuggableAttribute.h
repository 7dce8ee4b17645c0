#pragma once

#include <string>

namespace Norvex {

// Marks a member of a described class that the debug menu offers a control for:
//
//     type.Field<&Wallet::coins>("coins", WidgetDebuggableAttribute{.Label = "Coins"})
struct WidgetDebuggableAttribute {
    bool ReadOnly = false;
    // Empty for the member's name.
    std::string Label;
};

}
