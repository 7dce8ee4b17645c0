#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"

// A driver is bound by its screen like any component, and is itself the binder of those on and below its object: a
// banner or a panel is switched as one.
namespace Norvex {

class AbstractBindableComponentDriver : public AbstractBindableComponent, public IComponentBinder {
public:
    ~AbstractBindableComponentDriver() override;

    // In the order in which they registered.
    const std::vector<IBindableComponent *> &Components() const { return components; }

    void Bind() override { BindComponents(); }
    void Unbind() override { UnbindComponents(); }
    void BindComponents() override;
    void UnbindComponents() override;
    void RegisterComponentToBind(IBindableComponent &component) override;
    void UnregisterComponentToBind(IBindableComponent &component) override { std::erase(components, &component); }

    static void Describe(TypeDescription<AbstractBindableComponentDriver> type);

protected:
    // The nearest one above its object.
    IComponentBinder *FindBinder() const override;
    // Another one beside it, or else the nearest above.
    IComponentBinder *FindBinderFromHere() const;

private:
    std::vector<IBindableComponent *> components;
};

// Also hands a model to those of its components that show one of this kind, before they are bound.
template <typename Model>
class AbstractComponentDriver : public AbstractBindableComponentDriver, public IComponentBinderOf<Model> {
public:
    const Model &EventModel() const { return eventModel; }
    void SetupComponents(const Model &model) {
        eventModel = model;
        for (size_t i = 0; i < Components().size(); ++i)
            SetupComponent(*Components()[i]);
    }

    static void Describe(TypeDescription<AbstractComponentDriver> type) {
        type.template Base<AbstractBindableComponentDriver>().template Field<&AbstractComponentDriver::dontBindToSelf>(
            "dontBindToSelf");
    }

protected:
    // Without telling the components.
    void SetEventModel(Model model) { eventModel = std::move(model); }
    virtual void SetupComponent(IBindableComponent &component) {
        if (const auto typed = dynamic_cast<BindableModelComponent<Model> *>(&component))
            typed->Setup(eventModel);
    }
    IComponentBinder *FindBinder() const override {
        return dontBindToSelf ? AbstractBindableComponentDriver::FindBinder() : FindBinderFromHere();
    }

    // Passes over a binder on its own object.
    bool dontBindToSelf = false;

private:
    Model eventModel{};
};

}
