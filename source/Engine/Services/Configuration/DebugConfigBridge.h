#pragma once

namespace Norvex {

// Tells the engine library whether the gate of the developers' tools is open.
class DebugConfigBridge {
public:
    static bool DebugEnabled();
    static void SetDebugEnabled(bool isEnabled);
};

}
