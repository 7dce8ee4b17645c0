/*
 * Ties the parts of a bar's view to one event model. Initialize fills the typed references and
 * gathers the bindable components below the view; Show binds them before the subclass's OnShow
 * runs, and Dismiss goes the other way round. A controller can pass through this cycle repeatedly,
 * so the component list is kept between showings.
 */
#pragma once

#include "Game/EventKit/ProgressBar/EventProgressBarDefinition.h"

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The base of controllers of progress bars, for events of the class TModel and bars with a component TView. While the
// bar is shown, the controller binds all of its components.
template <std::derived_from<Norvex::IEventModel> TModel, std::derived_from<Component> TView>
class BaseEventProgressBarViewController : public Target,
                                           public Norvex::IComponentBinder,
                                           public IEventProgressBarViewController {
public:
    void BindComponents() override {
        // Counting by index stays valid if a Bind registers further components and the vector
        // moves its storage; the same loop then reaches the new ones too. References whose
        // component is gone are skipped.
        for (size_t i = 0; i < components.size(); ++i)
            if (const Ref<Norvex::IBindableComponent> component = components[i])
                component->Bind();
    }
    void UnbindComponents() override {
        for (size_t i = 0; i < components.size(); ++i)
            if (const Ref<Norvex::IBindableComponent> component = components[i])
                component->Unbind();
    }
    void RegisterComponentToBind(Norvex::IBindableComponent &component) override {
        // Initialize meets the same components again at the next showing. Without this test they
        // would be listed, and so bound, twice.
        if (std::ranges::find(components, &component, &Ref<Norvex::IBindableComponent>::Get) == components.end())
            components.emplace_back(&component);
    }
    void UnregisterComponentToBind(Norvex::IBindableComponent &component) override {
        std::erase(components, &component);
    }

    void Initialize(Norvex::IEventModel &eventModel, SceneObject &viewInstance) override {
        View = viewInstance.GetComponent<TView>();
        // Null if the model isn't a TModel, which a subclass can already see in its own
        // Initialize.
        EventModel = dynamic_cast<TModel *>(&eventModel);
        for (Norvex::IBindableComponent *component :
             viewInstance.GetComponentsInChildren<Norvex::IBindableComponent>(true))
            RegisterComponentToBind(*component);
        Initialize();
    }
    void Show() override {
        BindComponents();
        OnShow();
    }
    void Dismiss() override {
        OnDismiss();
        UnbindComponents();
    }

protected:
    virtual void Initialize() = 0;
    virtual void OnShow() = 0;
    virtual void OnDismiss() = 0;

    // Null once the event has ended.
    Ref<TModel> EventModel;
    Ref<TView> View;

private:
    std::vector<Ref<Norvex::IBindableComponent>> components;
};

}
