#pragma once

#include "Hostside/Window/KeyCode.h"

namespace Hostside {

// Makes a key that is held down act again and again, as while typing. For components that have the keyboard.
class KeyRepeat {
public:
    // Whether the key acts in this frame. Call this once a frame for each key.
    bool IsTyped(KeyCode key);

private:
    KeyCode heldKey = KeyCode::None;
    float repeatsIn = 0;
};

}

using namespace Hostside;
