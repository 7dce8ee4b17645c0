#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Window/KeyCode.h"

#include <any>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace Norvex {

// What a dialog says and asks.
struct DialogSettings {
    static constexpr std::string_view BUTTON_OK = "Ok";
    static constexpr std::string_view BUTTON_CANCEL = "Cancel";
    static constexpr std::string_view BUTTON_YES = "Yes";
    static constexpr std::string_view BUTTON_NO = "No";
    static constexpr std::string_view BUTTON_APPLY = "Apply";
    static constexpr std::string_view BUTTON_CHANGE = "Change";
    static constexpr std::string_view BUTTON_DUPLICATE = "Duplicate";
    static constexpr std::string_view BUTTON_ADD = "Add";
    static constexpr std::string_view BUTTON_DELETE = "Delete";
    static constexpr std::string_view BUTTON_MOVE = "Move";

    // True closes the dialog; so does a button without one.
    using Action = Delegate<bool()>;
    // The buttons with their labels, in their order.
    std::vector<std::pair<std::string, Action>> actions;
    // Keys that press a button. One without a label closes the dialog.
    std::map<KeyCode, std::string> keyboardButtonNameMapping;
    std::string title = "Dialog Yes No Cancel";
    std::string message = "Question?";
    // The label of the button that stands out, and that the enter key presses.
    std::string focusButton = "Yes";
    // A white one, which gets the colour of warnings.
    Ref<Sprite> icon;
    // Where it is shown.
    Ref<Hostside::Canvas> canvas;
    bool showCloseButton = true;
    // Of the caller.
    std::any data;
};

}
