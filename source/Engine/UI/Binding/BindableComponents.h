#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Signal.h"
#include "Hostside/Scene/SceneObject.h"

// Bindable components that any screen can use.
namespace Norvex {

// Switches another component off while the screen is hidden.
class DisableBehaviourOnHide final : public BindableCanvasComponent {
public:
    void Bind() override { Enable(true); }
    void Unbind() override {}
    void OnHideComplete() override { Enable(false); }
    static void Describe(TypeDescription<DisableBehaviourOnHide> type);

protected:
    void OnCreated() override;

private:
    void Enable(bool enabled);

    Ref<Component> behaviour;
};

// Switches its own object off while the screen is hidden.
class DisableSelfOnHide final : public BindableCanvasComponent {
public:
    void Bind() override { Host()->SetActive(true); }
    void Unbind() override {}
    void OnHideComplete() override { Host()->SetActive(false); }
    static void Describe(TypeDescription<DisableSelfOnHide> type);

protected:
    void OnCreated() override;
};

// A component whose object is visible only while ShouldBeDisplayed returns true.
class UiBindableEffect : public Component {
public:
    virtual void Bind() = 0;
    virtual void Unbind() = 0;
    virtual bool ShouldBeDisplayed() const = 0;
    // Raised when the result of ShouldBeDisplayed may have changed.
    Signal<UiBindableEffect> UpdateDisplayValue;

    void TurnOn() { Host()->SetActive(true); }
    void TurnOff() { Host()->SetActive(false); }
    static void Describe(TypeDescription<UiBindableEffect> type);

protected:
    void RaiseUpdateDisplayValue() { UpdateDisplayValue.Raise(); }
};

// Shows each of its effects while that effect's ShouldBeDisplayed returns true.
class UiBindableEffectController final : public AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override;
    static void Describe(TypeDescription<UiBindableEffectController> type);

private:
    void UpdateEffects();

    std::vector<Ref<UiBindableEffect>> effects;
};

}
