#pragma once

#include <cstdint>

namespace Hostside {

// Tells whether the active objects, their order or their components have changed. So code that remembers them needn't
// look through all objects again, which takes long.
class SceneChanges {
public:
    // A number that changes whenever active objects, their order or their components may have changed.
    static uint64_t Count() { return count; }

private:
    friend class SceneObject;
    friend class Stage;
    friend class Transform;

    static inline uint64_t count = 0;
};

}

using namespace Hostside;
