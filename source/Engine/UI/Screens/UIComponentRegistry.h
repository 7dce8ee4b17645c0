#pragma once

#include "Hostside/Scene/Component.h"
#include "Hostside/Window/Screen.h"

#include <cstdint>
#include <map>
#include <utility>

namespace Norvex {

// Where the parts of a screen find each other: by a key, and by the orientation that they are made for.
class UIComponentRegistry {
public:
    enum class SimpleOrientation : int32_t { Unknown, Landscape, Portrait };
    static SimpleOrientation ToSimpleOrientation(ScreenOrientation orientation);

    // AutoRotation stands for every orientation. A key that is taken there is an ArgumentError.
    void Register(Component &component, ScreenOrientation orientation, int32_t key);
    void Unregister(ScreenOrientation orientation, int32_t key);
    // Whether the key is taken there.
    bool Has(ScreenOrientation orientation, int32_t key) const;

    // What is registered, or the component of the class on its object. None where there is no such one.
    template <typename T = Component>
    T *Get(ScreenOrientation orientation, int32_t key) const {
        Component *found = Find(orientation, key);
        if constexpr (std::is_same_v<T, Component>)
            return found;
        else
            return found ? found->template GetComponent<T>() : nullptr;
    }
    // For the screen as it is now.
    template <typename T = Component>
    T *Get(int32_t key) const {
        return Get<T>(Screen::Orientation(), key);
    }

private:
    Component *Find(ScreenOrientation orientation, int32_t key) const;

    std::map<std::pair<SimpleOrientation, int32_t>, Ref<Component>> components;
};

}
