/*
 * Pairs the values of KeyCode with names for DESCRIBED_ENUM. Letters, digits and F2 to F11 have no
 * enumerators of their own, so their values are computed: letters and digits from their
 * characters, function keys by counting from F1.
 */
#include "Hostside/Window/KeyCode.h"

#include "Foundation/Describe.h"

namespace Hostside {

// Relies on the function keys lying in a row, of which the enum names just the first and the last.
// F1 is 265, so number 5 gives 265 + 5 - 1 = 269, and number 12 gives 276, which is F12.
static constexpr KeyCode FunctionKey(int number) { return KeyCode(int(KeyCode::F1) + number - 1); }

// The name "A" belongs to the small letter's number, 97, and "Digit0" to the character '0', 48.
// Other plain characters, such as the comma, are valid codes but have no name here. An enumerator
// added to KeyCode gets a name only through a new entry in this list.
DESCRIBED_ENUM(KeyCode, "Hostside.KeyCode", {"None", KeyCode::None}, {"Backspace", KeyCode::Backspace},
               {"Tab", KeyCode::Tab}, {"Return", KeyCode::Return}, {"Escape", KeyCode::Escape},
               {"Space", KeyCode::Space}, {"Delete", KeyCode::Delete}, {"UpArrow", KeyCode::UpArrow},
               {"DownArrow", KeyCode::DownArrow}, {"RightArrow", KeyCode::RightArrow},
               {"LeftArrow", KeyCode::LeftArrow}, {"Insert", KeyCode::Insert}, {"Home", KeyCode::Home},
               {"End", KeyCode::End}, {"PageUp", KeyCode::PageUp}, {"PageDown", KeyCode::PageDown},
               {"LeftShift", KeyCode::LeftShift}, {"RightShift", KeyCode::RightShift},
               {"LeftControl", KeyCode::LeftControl}, {"RightControl", KeyCode::RightControl},
               {"LeftAlt", KeyCode::LeftAlt}, {"RightAlt", KeyCode::RightAlt}, {"LeftCommand", KeyCode::LeftCommand},
               {"RightCommand", KeyCode::RightCommand}, {"Mouse0", KeyCode::Mouse0}, {"Mouse1", KeyCode::Mouse1},
               {"Mouse2", KeyCode::Mouse2}, {"F1", FunctionKey(1)}, {"F2", FunctionKey(2)}, {"F3", FunctionKey(3)},
               {"F4", FunctionKey(4)}, {"F5", FunctionKey(5)}, {"F6", FunctionKey(6)}, {"F7", FunctionKey(7)},
               {"F8", FunctionKey(8)}, {"F9", FunctionKey(9)}, {"F10", FunctionKey(10)}, {"F11", FunctionKey(11)},
               {"F12", FunctionKey(12)}, {"A", KeyCode('a')}, {"B", KeyCode('b')}, {"C", KeyCode('c')},
               {"D", KeyCode('d')}, {"E", KeyCode('e')}, {"F", KeyCode('f')}, {"G", KeyCode('g')}, {"H", KeyCode('h')},
               {"I", KeyCode('i')}, {"J", KeyCode('j')}, {"K", KeyCode('k')}, {"L", KeyCode('l')}, {"M", KeyCode('m')},
               {"N", KeyCode('n')}, {"O", KeyCode('o')}, {"P", KeyCode('p')}, {"Q", KeyCode('q')}, {"R", KeyCode('r')},
               {"S", KeyCode('s')}, {"T", KeyCode('t')}, {"U", KeyCode('u')}, {"V", KeyCode('v')}, {"W", KeyCode('w')},
               {"X", KeyCode('x')}, {"Y", KeyCode('y')}, {"Z", KeyCode('z')}, {"Digit0", KeyCode('0')},
               {"Digit1", KeyCode('1')}, {"Digit2", KeyCode('2')}, {"Digit3", KeyCode('3')}, {"Digit4", KeyCode('4')},
               {"Digit5", KeyCode('5')}, {"Digit6", KeyCode('6')}, {"Digit7", KeyCode('7')}, {"Digit8", KeyCode('8')},
               {"Digit9", KeyCode('9')})

}
