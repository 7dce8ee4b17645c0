#pragma once

namespace Hostside {

class Component;

// Where a tool and the game that it runs share one window, each hears only what is meant for it: whoever has the
// keyboard gets the keys, and touches and the wheel go to what they began on.
class InputShare {
public:
    struct Part {
        bool hasKeys = true;
        bool hasPointer = true;
    };

    // Asked before each update of a component. None: everybody hears everything.
    static void Divide(Part (*partOf)(const Component &component));
    static bool IsDivided();
    // For the stage: whose turn it is, and that nobody's is.
    static void Begin(const Component &component);
    static void End();
};

}

using namespace Hostside;
