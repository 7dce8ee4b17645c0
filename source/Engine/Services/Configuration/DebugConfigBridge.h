#pragma once

namespace Norvex {

// Tells the engine library whether the developers' tools are available.
class DebugConfigBridge {
public:
    static bool DebugEnabled();
    static void SetDebugEnabled(bool isEnabled);
};

}
