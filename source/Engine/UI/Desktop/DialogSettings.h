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

// The texts, buttons and callbacks of a dialog.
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

    // The action of a button. Returns whether the dialog closes; a button without an action closes it, too.
    using Action = Delegate<bool()>;
    // The buttons with their labels, in their order.
    std::vector<std::pair<std::string, Action>> actions;
    // Keys that press a button. A key with an empty label closes the dialog.
    std::map<KeyCode, std::string> keyboardButtonNameMapping;
    std::string title = "Dialog Yes No Cancel";
    std::string message = "Question?";
    // The label of the default button, which looks different and is pressed by the enter key.
    std::string focusButton = "Yes";
    // A white sprite, which the dialog tints in the colour of warnings.
    Ref<Sprite> icon;
    Ref<Hostside::Canvas> canvas;
    bool showCloseButton = true;
    // Any data of the caller.
    std::any data;
};

}
