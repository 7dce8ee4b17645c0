#pragma once

#include "Foundation/Signal.h"

#include <string>
#include <vector>

namespace StandIns {

// A question of the phone's own, which lies over all of the game and says that it is a stand-in. It looks as
// content/phone/Sheet.json has it, and its words are not translated. The key for going back takes the last choice, if
// that is a way out. As long as it is there, it has the focus in place of the game.
//
//     PhoneSheet::Show({"ShareSheet", "Share", link, {"Copy the link", "Cancel"}}, [](size_t choice) { ... });
struct PhoneSheet {
    // Of its scene object, by which tours find it.
    std::string name;
    std::string title;
    std::string text;
    // One button for each.
    std::vector<std::string> choices;
    // Smaller words below the first ones, if there are any.
    std::vector<std::string> notes = {};
    // Also after the choice, until whoever has shown it gives that back.
    bool keepsFocus = false;

    // Sheets come one after the other. One that is there when the game ends is never answered.
    static void Show(PhoneSheet sheet, Delegate<void(size_t choice)> onChosen);

    // For tests. The name of the one that is shown, or nothing.
    static std::string Shown();
    // As a tap on that button would; false where there is none.
    static bool Choose(std::string_view choice);
};

}
