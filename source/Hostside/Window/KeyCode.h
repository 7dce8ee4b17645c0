#pragma once

namespace Hostside {

// The keys, numbered so that a loop can go through them. A key that writes a plain character has that character's
// number, a letter key that of the small letter: KeyCode('r').
enum class KeyCode {
    None = 0,
    Backspace = 8,
    Tab = 9,
    Return = 13,
    // Also the back button of a phone.
    Escape = 27,
    Space = 32,
    Delete = 127,

    UpArrow = 256,
    DownArrow,
    RightArrow,
    LeftArrow,
    Insert,
    Home,
    End,
    PageUp,
    PageDown,
    F1,
    F12 = F1 + 11,
    LeftShift,
    RightShift,
    LeftControl,
    RightControl,
    LeftAlt,
    RightAlt,
    LeftCommand,
    RightCommand,

    // The buttons of the mouse; the first one is also a touch.
    Mouse0 = 323,
    Mouse1,
    Mouse2,
    Count,
};

}

using namespace Hostside;
