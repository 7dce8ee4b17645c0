#pragma once

#include "Hostside/Scene/SceneObject.h"

#include <vector>

namespace Norvex {

// Keeps copies of templates for their next use: the rows of lists, the dots of the map. Whoever gives one back hides it
// first, and whoever gets one shows it.
class SceneObjectPool {
public:
    using Allocator = Delegate<SceneObject *(SceneObject &prototype)>;

    SceneObjectPool();
    explicit SceneObjectPool(Allocator allocator) : allocator(std::move(allocator)) {}

    // The copy that has been idle for longest, or a new one.
    SceneObject *Get(SceneObject &prototype);
    // The same, but a new one comes from this allocator and doesn't belong to the pool.
    SceneObject *Get(SceneObject &prototype, const Allocator &foreignAllocator);
    // Makes new ones until so many are idle.
    void Allocate(SceneObject &prototype, size_t count);
    size_t Count(const SceneObject &prototype) const;
    // One that is not from this pool throws an ArgumentError.
    void Release(SceneObject &object);
    // Forgets all copies and leaves them as they are: those in use can no longer be given back.
    void Clear() { members.clear(); }
    // Also those in use.
    void DestroyAll();

private:
    struct Member {
        Ref<SceneObject> object;
        Ref<SceneObject> prototype;
        bool isIdle;

        bool Fits(const SceneObject &wanted) const { return isIdle && object && prototype == &wanted; }
    };

    Allocator allocator;
    // Those that were given back last come last.
    std::vector<Member> members;
};

}
