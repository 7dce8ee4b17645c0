/*
 * Hands out copies of templates and takes them back. One vector holds the idle copies and those in
 * use, told apart by a flag, and its order is the order of reuse: Get searches from the front,
 * while Release moves a copy to the end.
 */
#include "Engine/Assets/SceneObjectPool.h"

#include "Hostside/Scene/Instantiate.h"

#include <algorithm>

namespace Norvex {

SceneObjectPool::SceneObjectPool() : allocator([](SceneObject &prototype) { return Instantiate(&prototype); }) {}

SceneObject *SceneObjectPool::Get(SceneObject &prototype) {
    // Some members may have been destroyed with their scene.
    std::erase_if(members, [](const Member &member) { return !member.object; });
    const auto idle = std::ranges::find_if(members, [&](const Member &member) { return member.Fits(prototype); });
    if (idle != members.end()) {
        idle->isIdle = false;
        return idle->object.Get();
    }
    SceneObject *created = allocator(prototype);
    members.push_back({created, &prototype, false});
    return created;
}

SceneObject *SceneObjectPool::Get(SceneObject &prototype, const Allocator &foreignAllocator) {
    // Count sees idle copies only. A copy from foreignAllocator never enters members, so Release
    // throws for it.
    return Count(prototype) > 0 ? Get(prototype) : foreignAllocator(prototype);
}

void SceneObjectPool::Allocate(SceneObject &prototype, size_t count) {
    // Copies in use don't count: with 2 idle and a count of 5, three are made.
    for (size_t i = Count(prototype); i < count; ++i)
        members.push_back({allocator(prototype), &prototype, true});
}

size_t SceneObjectPool::Count(const SceneObject &prototype) const {
    return size_t(std::ranges::count_if(members, [&](const Member &member) { return member.Fits(prototype); }));
}

void SceneObjectPool::Release(SceneObject &object) {
    const auto member = std::ranges::find(members, &object, [](const Member &each) { return each.object.Get(); });
    if (member == members.end())
        throw ArgumentError("Trying to release an item not allocated by this pool:" + object.Name());
    // A second release must not move the copy back in the queue.
    if (member->isIdle)
        return;
    member->isIdle = true;
    // Of a, b, c, releasing b leaves a, c, b.
    std::rotate(member, member + 1, members.end());
}

void SceneObjectPool::DestroyAll() {
    for (const Member &member : std::exchange(members, {}))
        Destroy(member.object);
}

}
