#pragma once

namespace Norvex {

// Tells the engine library what the game's debug configuration says. False until that has been read.
class DebugConfigBridge {
public:
    static bool DebugEnabled();
    static void SetDebugEnabled(bool isEnabled);
};

}
