#include "Engine/UI/Binding/ComponentDrivers.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Transform.h"

namespace Norvex {

AbstractBindableComponentDriver::~AbstractBindableComponentDriver() = default;

void AbstractBindableComponentDriver::BindComponents() {
    for (size_t i = 0; i < components.size(); ++i)
        components[i]->Bind();
}

void AbstractBindableComponentDriver::UnbindComponents() {
    for (size_t i = 0; i < components.size(); ++i)
        components[i]->Unbind();
}

void AbstractBindableComponentDriver::RegisterComponentToBind(IBindableComponent &component) {
    if (std::ranges::find(components, &component) == components.end())
        components.push_back(&component);
}

// Also searches inactive objects, since a screen that is opened again is set up while it is off.
IComponentBinder *AbstractBindableComponentDriver::FindBinder() const {
    const Transform *parent = GetTransform()->Parent();
    return parent ? parent->GetComponentInParent<IComponentBinder>(true) : nullptr;
}

IComponentBinder *AbstractBindableComponentDriver::FindBinderFromHere() const {
    bool isBehindThis = false;
    for (IComponentBinder *binder : GetComponentsInParent<IComponentBinder>()) {
        // If an object has two drivers, the earlier one binds the later one, but not the other way round.
        const auto *const driver = dynamic_cast<const AbstractBindableComponentDriver *>(binder);
        if (binder == this)
            isBehindThis = true;
        else if (!isBehindThis || !driver || driver->Host() != Host())
            return binder;
    }
    return nullptr;
}

void AbstractBindableComponentDriver::Describe(TypeDescription<AbstractBindableComponentDriver> type) {
    type.Base<AbstractBindableComponent>().Interface<IComponentBinder>();
}
DESCRIBED_TYPE(AbstractBindableComponentDriver, "Norvex.AbstractBindableComponentDriver")

}
