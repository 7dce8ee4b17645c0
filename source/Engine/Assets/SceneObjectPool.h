#pragma once

#include "Hostside/Scene/SceneObject.h"

#include <vector>

namespace Norvex {

// Keeps copies of templates for their next use: the rows of lists, the dots of the map. Callers hide a copy before they
// give it back, and show it after they get it.
class SceneObjectPool {
public:
    using Allocator = Delegate<SceneObject *(SceneObject &prototype)>;

    SceneObjectPool();
    explicit SceneObjectPool(Allocator allocator) : allocator(std::move(allocator)) {}

    // Returns the copy that has been idle for longest, or a new one.
    SceneObject *Get(SceneObject &prototype);
    // Returns an idle copy. If there is none, foreignAllocator makes a new one, which does not belong to the pool.
    SceneObject *Get(SceneObject &prototype, const Allocator &foreignAllocator);
    // Makes new copies until there are this many idle ones.
    void Allocate(SceneObject &prototype, size_t count);
    size_t Count(const SceneObject &prototype) const;
    // Throws an ArgumentError for an object that is not from this pool.
    void Release(SceneObject &object);
    // Forgets all copies and leaves them as they are: those in use can no longer be given back.
    void Clear() { members.clear(); }
    // Destroys all copies, also those in use.
    void DestroyAll();

private:
    struct Member {
        Ref<SceneObject> object;
        Ref<SceneObject> prototype;
        bool isIdle;

        bool Fits(const SceneObject &wanted) const { return isIdle && object && prototype == &wanted; }
    };

    Allocator allocator;
    // All copies. A copy that is given back moves to the end.
    std::vector<Member> members;
};

}
