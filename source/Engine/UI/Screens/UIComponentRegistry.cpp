/*
 * Stores components under a pair of simplified orientation and key. Registration and removal use
 * exactly that pair, while Find also falls back to the entry for Unknown.
 */
#include "Engine/UI/Screens/UIComponentRegistry.h"

#include "Engine/UI/Layout/ScreenManager.h"

#include <string>

namespace Norvex {

UIComponentRegistry::SimpleOrientation UIComponentRegistry::ToSimpleOrientation(ScreenOrientation orientation) {
    switch (Simplified(orientation)) {
    case ScreenOrientation::Portrait:
        return SimpleOrientation::Portrait;
    case ScreenOrientation::LandscapeLeft:
        return SimpleOrientation::Landscape;
    default:
        return SimpleOrientation::Unknown;
    }
}

void UIComponentRegistry::Register(Component &component, ScreenOrientation orientation, int32_t key) {
    Ref<Component> &registered = components[{ToSimpleOrientation(orientation), key}];
    // An entry whose reference is null counts as free and is filled again.
    if (registered)
        throw ArgumentError("A component with the key " + std::to_string(key) + " is registered already");
    registered = &component;
}

void UIComponentRegistry::Unregister(ScreenOrientation orientation, int32_t key) {
    components.erase({ToSimpleOrientation(orientation), key});
}

// Looks only at the exact orientation. With key 7 registered under Unknown, this is false for
// Portrait, though Find returns the component.
bool UIComponentRegistry::Has(ScreenOrientation orientation, int32_t key) const {
    const auto found = components.find({ToSimpleOrientation(orientation), key});
    return found != components.end() && found->second;
}

Component *UIComponentRegistry::Find(ScreenOrientation orientation, int32_t key) const {
    // A component made for the orientation wins over one registered under Unknown.
    for (const SimpleOrientation place : {ToSimpleOrientation(orientation), SimpleOrientation::Unknown}) {
        const auto found = components.find({place, key});
        if (found != components.end() && found->second)
            return found->second.Get();
    }
    return nullptr;
}

}
