#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"

#include <vector>

namespace Norvex {

// A part of a screen that follows some data only while the screen is seen: it subscribes in Bind and lets go in Unbind.
// Both may come more often than needed.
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

// Marks a binder as the one that components of this kind look for, past others on the way. A kind is the model that
// they show, or IBindableCanvasComponent.
template <typename Kind>
class IComponentBinderOf {
public:
    virtual ~IComponentBinderOf() = default;
};

// Binds what has registered with it when the screen becomes visible, and unbinds it when it is hidden.
class AbstractComponentBinder : public CoreBehaviour, public IComponentBinder {
public:
    ~AbstractComponentBinder() override;

    // Also those that register meanwhile.
    void ForceBindComponents();
    void BindComponents() override { ForceBindComponents(); }
    void UnbindComponents() override;
    // It waits for the next BindComponents, even where the others are bound already.
    void RegisterComponentToBind(IBindableComponent &component) override;
    void UnregisterComponentToBind(IBindableComponent &component) override;

    static void Describe(TypeDescription<AbstractComponentBinder> type);

protected:
    const std::vector<IBindableComponent *> &RegisteredComponents() const { return components; }

private:
    std::vector<IBindableComponent *> components;
};

// Registers with the nearest binder on its object or above. Without one it is never bound.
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

// Shows a model that it is given.
template <typename Model>
class BindableModelComponent : public AbstractBindableComponent {
public:
    virtual void Setup(const Model &model) = 0;

protected:
    IComponentBinder *FindBinder() const override { return FindBinderOf<Model>(); }
};

// Also hears when the canvas has been shown or hidden for good, after the animation.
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
