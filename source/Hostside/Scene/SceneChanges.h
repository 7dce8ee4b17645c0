#pragma once

#include <cstdint>

namespace Hostside {

// For code that remembers which objects are active, their order or their components, since looking through all objects
// takes long.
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
