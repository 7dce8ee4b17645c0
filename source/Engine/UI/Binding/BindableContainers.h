#pragma once

#include "Engine/UI/Binding/ComponentDrivers.h"
#include "Engine/Utilities/Validators.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

// A group of bindable components that is bound and unbound as one.
class BindableComponentContainer : public AbstractBindableComponentDriver {
public:
    static void Describe(TypeDescription<BindableComponentContainer> type);
};

// While it is bound, shows the object of the first condition that holds.
class ConditionalComponentController final : public AbstractBindableComponent {
public:
    struct ComponentCondition {
        Ref<AssetValidator> condition;
        Ref<SceneObject> component;
        static void Describe(TypeDescription<ComponentCondition> type);
    };

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<ConditionalComponentController> type);

private:
    std::vector<ComponentCondition> components;
    Ref<SceneObject> activeComponent;
};

}
