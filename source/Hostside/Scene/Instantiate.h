#pragma once

#include "Hostside/Scene/SceneObject.h"

#include <concepts>

namespace Hostside {

// A copy of a template or of a live object, with everything below it: the fields have their present values, references
// inside the tree go to the copies, all others stay, and run-time state is fresh. It is named "Name(Clone)". Created
// hooks run before this returns, unless the original's own switch is off: then, when the copy is activated.
//
// The copy keeps the placement relative to its new parent, or else the one in the world.
SceneObject *Instantiate(const SceneObject *original, Transform *parent = nullptr, bool worldPlacementStays = false);

// The same for the object that carries the component; gives the copy of that component.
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
