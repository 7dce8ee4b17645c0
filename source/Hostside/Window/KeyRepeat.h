#pragma once

#include "Hostside/Window/KeyCode.h"

namespace Hostside {

// For whoever has the keyboard: a key that stays down counts again and again, as while typing.
class KeyRepeat {
public:
    // Ask once a frame for each key.
    bool IsTyped(KeyCode key);

private:
    KeyCode heldKey = KeyCode::None;
    float repeatsIn = 0;
};

}

using namespace Hostside;
