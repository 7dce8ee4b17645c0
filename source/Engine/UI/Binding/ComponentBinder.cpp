/*
 * Connects components to the binder above them and passes its Bind and Unbind calls on. A
 * component registers in OnCreated and leaves the list in OnDestroyed; in between, the binder
 * calls it in order of registration. The concrete components here switch behaviours, objects or
 * effects on and off in response.
 */
#include "Engine/UI/Binding/ComponentBinder.h"

#include "Engine/UI/Binding/BindableComponents.h"
#include "Foundation/Describe.h"

namespace Norvex {

AbstractComponentBinder::~AbstractComponentBinder() = default;

void AbstractComponentBinder::ForceBindComponents() {
    // Uses an index and reads the size again on each pass, because a Bind may register more
    // components and make the vector reallocate, which would invalidate iterators. If the first of
    // two components registers a third, the loop still reaches index 2.
    for (size_t i = 0; i < components.size(); i++)
        components[i]->Bind();
}

void AbstractComponentBinder::UnbindComponents() {
    for (size_t i = 0; i < components.size(); i++)
        components[i]->Unbind();
}

void AbstractComponentBinder::RegisterComponentToBind(IBindableComponent &component) {
    // A component is listed at most once, so it gets one Bind per pass and a single unregister
    // removes it. The list doesn't own the pointers, so a component must unregister before it goes
    // away.
    if (std::find(components.begin(), components.end(), &component) == components.end())
        components.push_back(&component);
}

void AbstractComponentBinder::UnregisterComponentToBind(IBindableComponent &component) {
    std::erase(components, &component);
}

void AbstractBindableComponent::OnCreated() {
    // The binder found here is kept, so that OnDestroyed unregisters from the same one even if the
    // object has got another parent since.
    componentBinder = FindBinder();
    if (componentBinder)
        componentBinder->RegisterComponentToBind(*this);
}

void AbstractBindableComponent::OnDestroyed() {
    if (componentBinder)
        componentBinder->UnregisterComponentToBind(*this);
}

// --- The functions of BindableComponents.h ---

// Switches the behaviour off at once. OnStart could be too late, since a screen may be shown in the frame in which it
// is created.
void DisableBehaviourOnHide::OnCreated() {
    // The base call registers with the binder. Without it, Bind would never come to switch the
    // behaviour on again.
    BindableCanvasComponent::OnCreated();
    Enable(false);
}

void DisableSelfOnHide::OnCreated() {
    BindableCanvasComponent::OnCreated();
    // The binder keeps its pointer to this component while the object is inactive, so a later Bind
    // can still activate it.
    Host()->SetActive(false);
}

void DisableBehaviourOnHide::Enable(bool enabled) {
    if (behaviour)
        behaviour->SetEnabled(enabled);
}

void UiBindableEffectController::Bind() {
    for (const Ref<UiBindableEffect> &effect : effects) {
        if (!effect)
            continue;
        effect->Bind();
        // Has finds an equal delegate from an earlier Bind, so repeated Binds don't add the
        // handler twice.
        const auto update = Delegate(this, &UiBindableEffectController::UpdateEffects);
        if (!effect->UpdateDisplayValue.Has(update))
            effect->UpdateDisplayValue.Add(update);
    }
    // The signal reports only later changes, so the present state is applied once here.
    UpdateEffects();
}

void UiBindableEffectController::Unbind() {
    for (const Ref<UiBindableEffect> &effect : effects) {
        if (!effect)
            continue;
        // Hides the effect whatever ShouldBeDisplayed returns, as nothing updates it after this.
        effect->TurnOff();
        effect->Unbind();
        effect->UpdateDisplayValue.Remove(Delegate(this, &UiBindableEffectController::UpdateEffects));
    }
}

// The handler isn't told which effect raised the signal, so it evaluates all of them again.
void UiBindableEffectController::UpdateEffects() {
    for (const Ref<UiBindableEffect> &effect : effects) {
        if (effect && effect->ShouldBeDisplayed())
            effect->TurnOn();
        else if (effect)
            effect->TurnOff();
    }
}

void AbstractComponentBinder::Describe(TypeDescription<AbstractComponentBinder> type) {
    type.Base<CoreBehaviour>().Interface<IComponentBinder>();
}
void AbstractBindableComponent::Describe(TypeDescription<AbstractBindableComponent> type) {
    type.Base<Component>().Interface<IBindableComponent>();
}
void DisableBehaviourOnHide::Describe(TypeDescription<DisableBehaviourOnHide> type) {
    // The direct base, BindableCanvasComponent, has no entry in the list below, so the description
    // names the next base up.
    type.Base<AbstractBindableComponent>().Fields<&DisableBehaviourOnHide::behaviour>();
}
void DisableSelfOnHide::Describe(TypeDescription<DisableSelfOnHide> type) { type.Base<AbstractBindableComponent>(); }
void UiBindableEffect::Describe(TypeDescription<UiBindableEffect> type) { type.Base<Component>(); }
void UiBindableEffectController::Describe(TypeDescription<UiBindableEffectController> type) {
    type.Base<AbstractBindableComponent>().Fields<&UiBindableEffectController::effects>();
}

DESCRIBED_TYPE(AbstractComponentBinder, "Norvex.AbstractComponentBinder")
DESCRIBED_TYPE(AbstractBindableComponent, "Norvex.AbstractBindableComponent")
DESCRIBED_TYPE(DisableBehaviourOnHide, "Norvex.DisableBehaviourOnHide")
DESCRIBED_TYPE(DisableSelfOnHide, "Norvex.DisableSelfOnHide")
DESCRIBED_TYPE(UiBindableEffect, "Norvex.UI.BindableEffects.UiBindableEffect")
DESCRIBED_TYPE(UiBindableEffectController, "Norvex.UI.BindableEffects.UiBindableEffectController")

}
