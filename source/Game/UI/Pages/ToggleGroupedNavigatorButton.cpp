/*
 * Shows a tab's state and reports when the player selects it. A toggle change reaches
 * OnToggleValueChanged, which passes the tab's location id to the callback. The way back is
 * SetNavButtonSelected, which sets the toggle silently and lets each BinaryStateController play
 * the clip for the new state.
 */
#include "Game/UI/Pages/ToggleGroupedNavigatorButton.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void BinaryStateController::PlayAnimation(AnimationClip *clip) {
    if (!clip)
        return;
    // Clips are played by name, so the player must hold this clip under that name first.
    if (animation->GetClip(clip->Name()) != clip)
        animation->AddClip(clip);
    animation->Play(clip->Name());
}

void ToggleGroupedNavigatorButton::OnCreated() {
    toggle->ValueChanged.Add(Delegate(this, &ToggleGroupedNavigatorButton::OnToggleValueChanged));
}

void ToggleGroupedNavigatorButton::SetNavButtonSelected(bool selected, bool animate) {
    // With a notification, selecting the tab from code would count as a tap and ask for another
    // scroll.
    toggle->SetOnWithoutNotify(selected);
    for (const Ref<BinaryStateController> &controller : stateControllers) {
        if (animate)
            controller->AnimateState(selected);
        else
            controller->ToggleState(selected);
    }
}

void ToggleGroupedNavigatorButton::ToggleDividers(bool left, bool right) {
    if (leftDivider)
        leftDivider->SetActive(left);
    if (rightDivider)
        rightDivider->SetActive(right);
}

void ToggleGroupedNavigatorButton::OnToggleValueChanged(bool selected) {
    // A tab that is switched off asks for nothing. A tap has no data for the page, hence the null
    // context.
    if (selected)
        onButtonClicked(locationId, nullptr);
}

void BinaryStateController::Describe(TypeDescription<BinaryStateController> type) {
    using Self = BinaryStateController;
    type.Base<Component>()
        .Fields<&Self::animation, &Self::animateOff, &Self::animateOn, &Self::toggleOff, &Self::toggleOn>()
        .Methods<&Self::AnimateOn, &Self::AnimateOff, &Self::AnimateState, &Self::ToggleOn, &Self::ToggleOff,
                 &Self::ToggleState>();
}
void ToggleGroupedNavigatorButton::Describe(TypeDescription<ToggleGroupedNavigatorButton> type) {
    using Self = ToggleGroupedNavigatorButton;
    type.Base<Component>().Fields<&Self::toggle, &Self::stateControllers, &Self::leftDivider, &Self::rightDivider>();
}
DESCRIBED_TYPE(BinaryStateController, "Tarrowby.BinaryStateController")
DESCRIBED_TYPE(ToggleGroupedNavigatorButton, "Tarrowby.ToggleGroupedNavigatorButton")

}
