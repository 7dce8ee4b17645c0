#pragma once

namespace Hostside {

// Keys by number, so that a range of them can be walked. Those that write a plain character have its number (a letter
// that of the small one): KeyCode('r').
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
