#pragma once

#include "Engine/UI/Binding/ComponentDrivers.h"
#include "Foundation/Signal.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// One of several effects for the same place on a screen, such as the play button. Only one of them is shown at a time.
class UiBindableEffect : public Norvex::AbstractBindableComponent {
public:
    virtual bool ShouldBeDisplayed() const = 0;
    // Raised when the answer of ShouldBeDisplayed may have changed.
    Signal<UiBindableEffect> UpdateDisplayValue;

    virtual void TurnOn() { Host()->SetActive(true); }
    virtual void TurnOff() { Host()->SetActive(false); }

    static void Describe(TypeDescription<UiBindableEffect> type);

protected:
    void RaiseUpdateDisplayValue() { UpdateDisplayValue.Raise(); }
};

// Binds the effects below it, and switches on only the first one that should be displayed.
class UiBindableEffectController final : public Norvex::AbstractBindableComponentDriver {
public:
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<UiBindableEffectController> type);

private:
    void TryActivateEffectWithMostPriority();

    std::vector<Ref<UiBindableEffect>> effectPriorityList;
};

}
