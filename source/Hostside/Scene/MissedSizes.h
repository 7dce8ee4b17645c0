#pragma once

namespace Hostside {

class Component;

// Components whose rectangle got another size while they took no part, as on a screen that was hidden when the window
// was turned. They hear of it as soon as they take part again.
struct MissedSizes {
    static void Add(const Component &component);
    // False where it has missed none.
    static bool Take(const Component &component);
};

}
