#pragma once

#include "Foundation/Signal.h"

#include <string>
#include <vector>

namespace StandIns {

// A dialog that stands in for one of the phone's own, and says so. It lies over the whole game, which has no focus
// while the sheet is open. Its look is in content/phone/Sheet.json, and its words are not translated. Escape takes the
// last choice if that is "Cancel", "Close" or "Back".
//
//     PhoneSheet::Show({"ShareSheet", "Share", link, {"Copy the link", "Cancel"}}, [](size_t choice) { ... });
struct PhoneSheet {
    // The name of the sheet's scene object, by which tours find it.
    std::string name;
    std::string title;
    std::string text;
    // The texts of the buttons.
    std::vector<std::string> choices;
    // Smaller texts below those of the choices, by the same indices, if there are any.
    std::vector<std::string> notes = {};
    // Keeps the focus away from the game after the choice too, until the code that has shown the sheet returns it.
    bool keepsFocus = false;

    // Sheets come one after the other. A sheet that is open when the game ends is never answered.
    static void Show(PhoneSheet sheet, Delegate<void(size_t choice)> onChosen);

    // For tests: the name of the sheet that is shown, or an empty text.
    static std::string Shown();
    // Does the same as a tap on the button with this choice; false if there is none.
    static bool Choose(std::string_view choice);
};

}
