#pragma once

#include "Hostside/Scene/Component.h"
#include "Hostside/Window/Screen.h"

#include <cstdint>
#include <map>
#include <utility>

namespace Norvex {

// Finds components of a screen by a key and the screen orientation that they are made for.
class UIComponentRegistry {
public:
    enum class SimpleOrientation : int32_t { Unknown, Landscape, Portrait };
    static SimpleOrientation ToSimpleOrientation(ScreenOrientation orientation);

    // AutoRotation stands for every orientation. Throws an ArgumentError if the key is already taken for the
    // orientation.
    void Register(Component &component, ScreenOrientation orientation, int32_t key);
    void Unregister(ScreenOrientation orientation, int32_t key);
    bool Has(ScreenOrientation orientation, int32_t key) const;

    // Returns the registered component, or if T is given, the T on the same scene object. Null if there is none.
    template <typename T = Component>
    T *Get(ScreenOrientation orientation, int32_t key) const {
        Component *found = Find(orientation, key);
        if constexpr (std::is_same_v<T, Component>)
            return found;
        else
            return found ? found->template GetComponent<T>() : nullptr;
    }
    // Returns the component for the current screen orientation.
    template <typename T = Component>
    T *Get(int32_t key) const {
        return Get<T>(Screen::Orientation(), key);
    }

private:
    Component *Find(ScreenOrientation orientation, int32_t key) const;

    std::map<std::pair<SimpleOrientation, int32_t>, Ref<Component>> components;
};

}
