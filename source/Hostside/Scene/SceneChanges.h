#pragma once

#include <cstdint>

namespace Hostside {

// For those who keep which objects are active, in which order, and what is on them: asking each again takes long.
class SceneChanges {
public:
    // Another number than before whenever that may have changed in a scene.
    static uint64_t Count() { return count; }

private:
    friend class SceneObject;
    friend class Stage;
    friend class Transform;

    static inline uint64_t count = 0;
};

}

using namespace Hostside;
