/*
 * Holds an on-or-off state and shows it as a picture or a check mark. A click flips the state and
 * goes through OnChanged, which calls the listeners, plays the sound and redraws. The check box
 * overrides only the drawing, and adds a way to set the state with or without those effects.
 */
#include "Game/UI/Controls/ToggleableButton.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void ToggleableButton::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // An "on" that was set before creation is kept; otherwise the default applies.
    isToggled = isToggled || defaultToggeledState;
    UpdateSprite();
}

void ToggleableButton::OnClicked() {
    isToggled = !isToggled;
    OnChanged();
}

// The state is read anew after the listeners ran, so if one of them calls SetToggled, the sound
// and the picture follow the new state.
void ToggleableButton::OnChanged() {
    (isToggled ? toggeledOnFunction : toggeledOffFunction).Invoke();
    if (const Ref<Norvex::SoundDefinition> &sound = isToggled ? toggleOnSound : toggleOffSound;
        sound && Norvex::Services::Sound())
        Norvex::Services::Sound()->PlaySound(sound.Get());
    UpdateSprite();
}

void ToggleableButton::UpdateSprite() {
    if (toggleImage)
        toggleImage->SetSprite((isToggled ? toggledOnSprite : toggledOffSprite).Get());
}

void ToggleCheckBox::SetToggleState(bool state, bool invokeOnChanged) {
    // SetToggled doesn't redraw, so both branches below do. The state isn't compared with the
    // former one: listeners are called even if it is the same.
    SetToggled(state);
    if (invokeOnChanged)
        OnChanged();
    else
        UpdateSprite();
}

void ToggleCheckBox::UpdateSprite() {
    if (toggleImage)
        toggleImage->Host()->SetActive(IsToggled());
}

void ToggleableButton::Describe(TypeDescription<ToggleableButton> type) {
    using Self = ToggleableButton;
    type.Base<Norvex::AbstractBindableComponent>()
        .Fields<&Self::toggleImage, &Self::toggledOnSprite, &Self::toggledOffSprite, &Self::defaultToggeledState,
                &Self::toggleOnSound, &Self::toggleOffSound, &Self::toggeledOnFunction, &Self::toggeledOffFunction>()
        .Methods<&Self::OnClicked>();
}
void ToggleCheckBox::Describe(TypeDescription<ToggleCheckBox> type) { type.Base<ToggleableButton>(); }

DESCRIBED_TYPE(ToggleableButton, "Tarrowby.ToggleableButton")
DESCRIBED_TYPE(ToggleCheckBox, "Tarrowby.ToggleCheckBox")

}
