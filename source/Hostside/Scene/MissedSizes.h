#pragma once

namespace Hostside {

class Component;

// Components whose rectangle got another size while they were inactive, as on a screen that was hidden when the window
// was turned. They are notified as soon as they are active again.
struct MissedSizes {
    static void Add(const Component &component);
    // Removes the component from the list. Returns whether it was there, and so has missed a new size.
    static bool Take(const Component &component);
};

}
