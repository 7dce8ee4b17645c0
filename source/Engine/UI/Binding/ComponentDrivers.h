#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"

// A screen binds its drivers, and each of them binds the components on and below its object. So a banner or a panel is
// bound and unbound as a whole.
namespace Norvex {

class AbstractBindableComponentDriver : public AbstractBindableComponent, public IComponentBinder {
public:
    ~AbstractBindableComponentDriver() override;

    // The components, in the order in which they were registered.
    const std::vector<IBindableComponent *> &Components() const { return components; }

    void Bind() override { BindComponents(); }
    void Unbind() override { UnbindComponents(); }
    void BindComponents() override;
    void UnbindComponents() override;
    void RegisterComponentToBind(IBindableComponent &component) override;
    void UnregisterComponentToBind(IBindableComponent &component) override { std::erase(components, &component); }

    static void Describe(TypeDescription<AbstractBindableComponentDriver> type);

protected:
    // Returns the nearest binder above its object.
    IComponentBinder *FindBinder() const override;
    // Returns another binder on its object, or else the nearest one above.
    IComponentBinder *FindBinderFromHere() const;

private:
    std::vector<IBindableComponent *> components;
};

// A driver with a model. Before it binds its components, it passes the model to those that show models of this type.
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
    // Sets the model without passing it to the components.
    void SetEventModel(Model model) { eventModel = std::move(model); }
    virtual void SetupComponent(IBindableComponent &component) {
        if (const auto typed = dynamic_cast<BindableModelComponent<Model> *>(&component))
            typed->Setup(eventModel);
    }
    IComponentBinder *FindBinder() const override {
        return dontBindToSelf ? AbstractBindableComponentDriver::FindBinder() : FindBinderFromHere();
    }

    // Whether to ignore binders on its own object.
    bool dontBindToSelf = false;

private:
    Model eventModel{};
};

}
