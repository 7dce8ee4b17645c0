#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"

#include <vector>

namespace Norvex {

// A part of a screen that follows some data only while the screen is visible: it subscribes in Bind, and unsubscribes
// in Unbind. Both may be called more often than needed.
class IBindableComponent {
public:
    virtual ~IBindableComponent() = default;
    virtual void Bind() = 0;
    virtual void Unbind() = 0;
};

class IComponentBinder {
public:
    virtual ~IComponentBinder() = default;
    virtual void BindComponents() = 0;
    virtual void UnbindComponents() = 0;
    virtual void RegisterComponentToBind(IBindableComponent &component) = 0;
    virtual void UnregisterComponentToBind(IBindableComponent &component) = 0;
};

// Marks a binder for certain components: those that show a model of type `Kind`, or that are a `Kind` themselves. They
// register with the nearest such binder.
template <typename Kind>
class IComponentBinderOf {
public:
    virtual ~IComponentBinderOf() = default;
};

// Binds its registered components when the screen becomes visible, and unbinds them when it is hidden.
class AbstractComponentBinder : public CoreBehaviour, public IComponentBinder {
public:
    ~AbstractComponentBinder() override;

    // Binds all components, also those that are registered during the call.
    void ForceBindComponents();
    void BindComponents() override { ForceBindComponents(); }
    void UnbindComponents() override;
    // The component is not bound before the next BindComponents, even if the others are bound already.
    void RegisterComponentToBind(IBindableComponent &component) override;
    void UnregisterComponentToBind(IBindableComponent &component) override;

    static void Describe(TypeDescription<AbstractComponentBinder> type);

protected:
    const std::vector<IBindableComponent *> &RegisteredComponents() const { return components; }

private:
    std::vector<IBindableComponent *> components;
};

// A component that registers with the nearest binder, on its own object or above. Without a binder it is never bound.
class AbstractBindableComponent : public Component, public IBindableComponent {
public:
    static void Describe(TypeDescription<AbstractBindableComponent> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    virtual IComponentBinder *FindBinder() const { return GetComponentInParent<IComponentBinder>(); }
    template <typename Kind>
    IComponentBinder *FindBinderOf() const {
        return dynamic_cast<IComponentBinder *>(GetComponentInParent<IComponentBinderOf<Kind>>());
    }

private:
    Ref<IComponentBinder> componentBinder;
};

// Shows a model, which the binder passes to Setup.
template <typename Model>
class BindableModelComponent : public AbstractBindableComponent {
public:
    virtual void Setup(const Model &model) = 0;

protected:
    IComponentBinder *FindBinder() const override { return FindBinderOf<Model>(); }
};

// Implemented by components that react when the canvas has been completely shown or hidden, after the animation.
class IBindableCanvasComponent {
public:
    virtual ~IBindableCanvasComponent() = default;
    virtual void OnShowComplete() = 0;
    virtual void OnHideComplete() = 0;
};
class BindableCanvasComponent : public AbstractBindableComponent, public IBindableCanvasComponent {
public:
    void OnShowComplete() override {}
    void OnHideComplete() override {}

protected:
    IComponentBinder *FindBinder() const override { return FindBinderOf<IBindableCanvasComponent>(); }
};

}
