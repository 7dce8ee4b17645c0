#pragma once

namespace Hostside {

class Component;

// Divides the input between a tool and the game that the tool runs in the same window. The keys go to the one that has
// the keyboard; touches and the wheel go to the one in which they began.
class InputShare {
public:
    struct Part {
        bool hasKeys = true;
        bool hasPointer = true;
    };

    // `partOf` is called before each update of a component, and returns the input that the component gets. With null,
    // every component gets all input.
    static void Divide(Part (*partOf)(const Component &component));
    static bool IsDivided();
    // Called by the stage: Begin before each component's update, and End once all components are updated.
    static void Begin(const Component &component);
    static void End();
};

}

using namespace Hostside;
