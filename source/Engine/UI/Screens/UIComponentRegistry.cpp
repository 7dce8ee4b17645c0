#include "Engine/UI/Screens/UIComponentRegistry.h"

#include "Engine/UI/Layout/ScreenManager.h"

#include <string>

namespace Norvex {

void UIComponentRegistry::Register(Component &component, ScreenOrientation orientation, int32_t key) {
    Ref<Component> &registered = components[{Simplified(orientation), key}];
    if (registered)
        throw ArgumentError("A component with the key " + std::to_string(key) + " is registered already");
    registered = &component;
}

void UIComponentRegistry::Unregister(ScreenOrientation orientation, int32_t key) {
    components.erase({Simplified(orientation), key});
}

bool UIComponentRegistry::Has(ScreenOrientation orientation, int32_t key) const {
    const auto found = components.find({Simplified(orientation), key});
    return found != components.end() && found->second;
}

Component *UIComponentRegistry::Find(ScreenOrientation orientation, int32_t key) const {
    for (const ScreenOrientation place : {Simplified(orientation), ScreenOrientation::AutoRotation}) {
        const auto found = components.find({place, key});
        if (found != components.end() && found->second)
            return found->second.Get();
    }
    return nullptr;
}

}
