/*
 * Keeps at most one effect of a priority list switched on. While bound, the controller listens to
 * UpdateDisplayValue of the listed effects; each signal makes it switch all of them off and then
 * turn on the first in list order that wants to be displayed.
 */
#include "Game/UI/Binding/UiBindableEffect.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void UiBindableEffectController::Bind() {
    BindComponents();
    std::erase(effectPriorityList, nullptr);
    const Action choose(this, &UiBindableEffectController::TryActivateEffectWithMostPriority);
    for (const Ref<UiBindableEffect> &effect : effectPriorityList) {
        // Binding twice without Unbind() must not add the handler twice.
        if (!effect->UpdateDisplayValue.Has(choose))
            effect->UpdateDisplayValue.Add(choose);
    }
    choose();
}

void UiBindableEffectController::Unbind() {
    std::erase(effectPriorityList, nullptr);
    for (const Ref<UiBindableEffect> &effect : effectPriorityList) {
        effect->TurnOff();
        // Removed before UnbindComponents(), so that an effect that raises the signal while it is
        // being unbound can't switch an effect on again.
        effect->UpdateDisplayValue.Remove(Action(this, &UiBindableEffectController::TryActivateEffectWithMostPriority));
    }
    UnbindComponents();
}

void UiBindableEffectController::TryActivateEffectWithMostPriority() {
    std::erase(effectPriorityList, nullptr);
    for (const Ref<UiBindableEffect> &effect : effectPriorityList)
        effect->TurnOff();
    for (const Ref<UiBindableEffect> &effect : effectPriorityList) {
        if (effect->ShouldBeDisplayed())
            return effect->TurnOn();
    }
}

void UiBindableEffect::Describe(TypeDescription<UiBindableEffect> type) { type.Base<AbstractBindableComponent>(); }
void UiBindableEffectController::Describe(TypeDescription<UiBindableEffectController> type) {
    type.Base<AbstractBindableComponentDriver>().Fields<&UiBindableEffectController::effectPriorityList>();
}
DESCRIBED_TYPE(UiBindableEffect, "Tarrowby.UiBindableEffect")
DESCRIBED_TYPE(UiBindableEffectController, "Tarrowby.UiBindableEffectController")

}
