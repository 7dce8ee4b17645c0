#pragma once

#include "Hostside/Scene/SceneObject.h"

#include <concepts>

namespace Hostside {

// Copies a template or a live object, with everything below it. Fields keep their current values, but references inside
// the tree lead to the copies, and run-time state is fresh. The copy is named "Name(Clone)". OnCreated is called before
// this returns, or, if the original itself or the parent is inactive, when the copy is activated.
//
// Below a parent, the copy keeps the original's local placement. Without one, or if worldPlacementStays is true, it
// keeps the placement in the world.
SceneObject *Instantiate(const SceneObject *original, Transform *parent = nullptr, bool worldPlacementStays = false);

// Copies the object that carries the component, and returns the copy of that component.
Component *InstantiateHost(const Component *original, Transform *parent, bool worldPlacementStays);
template <std::derived_from<Component> T>
T *Instantiate(const T *original, Transform *parent = nullptr, bool worldPlacementStays = false) {
    return static_cast<T *>(InstantiateHost(original, parent, worldPlacementStays));
}
template <typename T>
T *Instantiate(const Ref<T> &original, Transform *parent = nullptr, bool worldPlacementStays = false) {
    return Instantiate(original.Get(), parent, worldPlacementStays);
}

}

using namespace Hostside;
