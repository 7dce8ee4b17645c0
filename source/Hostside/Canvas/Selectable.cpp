/*
 * Shows how a widget stands with the pointer and the selection, and lets a button react to clicks.
 * The event handlers record flags, State() derives one state from them, and ShowState() applies it
 * as a tint, a sprite or an animation trigger. Changes of state pass false to ShowState(), which
 * then does nothing if the same state is already shown. Changes of appearance, and enabling, pass
 * true, so that the state is applied again at once.
 */
#include "Hostside/Canvas/Selectable.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Frames/FrameTime.h"

namespace Hostside {

DESCRIBED_ENUM(SelectionState, "Hostside.SelectionState", {"Normal", SelectionState::Normal},
               {"Highlighted", SelectionState::Highlighted}, {"Pressed", SelectionState::Pressed},
               {"Selected", SelectionState::Selected}, {"Disabled", SelectionState::Disabled})
DESCRIBED_ENUM(StateTransition, "Hostside.StateTransition", {"None", StateTransition::None},
               {"ColorTint", StateTransition::ColorTint}, {"SpriteSwap", StateTransition::SpriteSwap},
               {"Animation", StateTransition::Animation})

Selectable::~Selectable() = default;

void Selectable::Describe(TypeDescription<Selectable> type) {
    type.Base<RectComponent>()
        .Fields<&Selectable::interactable, &Selectable::transition, &Selectable::targetGraphic>()
        .Field<&Selectable::colors>("stateColors")
        .Field<&Selectable::sprites>("stateSprites")
        .Fields<&Selectable::fadeDuration>();
}
DESCRIBED_TYPE(Selectable, "Hostside.Selectable")

void Selectable::SetInteractable(bool is) {
    if (std::exchange(interactable, is) == is)
        return;
    EventSystem *events = EventSystem::Current();
    // The field is already false here, so if clearing the selection leads to OnDeselect, that
    // shows Disabled directly and not Normal first.
    if (!is && events && events->SelectedObject() == Host())
        events->SetSelectedObject(nullptr);
    ShowState(false);
}

SelectionState Selectable::State() const {
    if (!IsInteractable())
        return SelectionState::Disabled;
    // The order of these checks decides which state wins. A press that is dragged off the widget
    // stops showing as Pressed but is remembered, and shows again when the pointer returns.
    // Selected hides Highlighted.
    if (isPointerDown && isPointerInside)
        return SelectionState::Pressed;
    if (isSelected)
        return SelectionState::Selected;
    return isPointerInside ? SelectionState::Highlighted : SelectionState::Normal;
}

Graphic *Selectable::TargetGraphic() const { return targetGraphic ? targetGraphic.Get() : GetComponent<Graphic>(); }

void Selectable::SetTargetGraphic(Graphic *graphic) {
    targetGraphic = graphic;
    ShowState(true);
}

void Selectable::SetTransition(StateTransition newTransition) {
    transition = newTransition;
    ShowState(true);
}

void Selectable::SetStateColor(SelectionState state, const Color &color) {
    // The state's number is the index, so the arrays need an entry for each value of
    // SelectionState.
    colors[size_t(state)] = color;
    ShowState(true);
}

void Selectable::SetStateSprite(SelectionState state, Sprite *sprite) {
    sprites[size_t(state)] = sprite;
    ShowState(true);
}

// --- Events ---

void Selectable::OnEnabled() {
    // Read afresh, as OnCanvasGroupChanged compares later answers with this one.
    groupsAllow = CanvasGroup::AllowInteraction(*this);
    ShowState(true);
}

void Selectable::OnDisabled() {
    // Cleared so that an old press or hover doesn't show when the widget is enabled again.
    isPointerInside = isPointerDown = isSelected = false;
    EventSystem *events = EventSystem::Current();
    if (events && events->SelectedObject() == Host())
        events->SetSelectedObject(nullptr);
}

void Selectable::OnCanvasGroupChanged() {
    const bool allow = CanvasGroup::AllowInteraction(*this);
    if (std::exchange(groupsAllow, allow) != allow)
        ShowState(false);
}

void Selectable::OnPointerDown(PointerEvent &event) {
    if (event.button != PointerButton::Left)
        return;
    // Only a usable widget takes the selection. The flags below are set in any case, since State()
    // checks IsInteractable() before it looks at them.
    if (MayBeUsed() && EventSystem::Current())
        EventSystem::Current()->SetSelectedObject(Host());
    // isPointerInside is set here, too: a widget that was disabled and enabled again under a resting pointer has had no
    // enter event.
    isPointerInside = isPointerDown = true;
    ShowState(false);
}

void Selectable::OnPointerUp(PointerEvent &event) {
    if (event.button != PointerButton::Left)
        return;
    isPointerDown = false;
    ShowState(false);
}

void Selectable::OnPointerEnter(PointerEvent &) {
    isPointerInside = true;
    ShowState(false);
}

void Selectable::OnPointerExit(PointerEvent &) {
    isPointerInside = false;
    ShowState(false);
}

void Selectable::OnSelect() {
    isSelected = true;
    ShowState(false);
}

void Selectable::OnDeselect() {
    isSelected = false;
    ShowState(false);
}

// --- Appearance ---

void Selectable::ShowState(bool isInstant) {
    // Returns before `shown` is touched. Whatever changes while the widget is inactive is applied
    // by OnEnabled.
    if (!IsActiveAndEnabled())
        return;
    const SelectionState state = State();
    if (std::exchange(shown, state) == state && !isInstant)
        return;
    Graphic *graphic = TargetGraphic();
    if (transition == StateTransition::ColorTint && graphic) {
        // A running fade must stop even before an instant change, or its next frame would
        // overwrite the new tint.
        fading.Stop();
        if (isInstant || fadeDuration <= 0)
            graphic->SetTint(colors[size_t(state)]);
        else
            fading = StartRoutine(FadeTint(colors[size_t(state)]));
    } else if (transition == StateTransition::SpriteSwap) {
        // The cast gives null both for a missing graphic and for one that isn't an image.
        if (const auto image = dynamic_cast<Image *>(graphic))
            image->SetOverrideSprite(sprites[size_t(state)].Get());
    } else if (Animator *animator = transition == StateTransition::Animation ? GetComponent<Animator>() : nullptr) {
        // Clears all five triggers, so that none from an earlier state is pending beside the new
        // one. These names must match those that NameOf returns.
        for (const std::string_view other : {"Normal", "Highlighted", "Pressed", "Selected", "Disabled"})
            animator->ResetTrigger(other);
        animator->SetTrigger(NameOf(state));
    }
}

// Uses real time, since the interface must also answer while the game stands still.
Routine Selectable::FadeTint(Color to) {
    // Starting from the current tint lets a fade that interrupts another go on without a jump. The
    // target colour is a copy, so a later change of the state's colour doesn't alter a running
    // fade.
    const Color from = TargetGraphic()->Tint();
    for (float time = 0; time < fadeDuration;) {
        co_await NextFrame();
        time += FrameTime::UnscaledDelta();
        // Looked up again in each frame, since the graphic may be replaced or gone by then.
        if (Graphic *graphic = TargetGraphic())
            graphic->SetTint(Math::Lerp(from, to, time / fadeDuration));
    }
}

// --- Buttons ---

Button::~Button() = default;

void Button::Describe(TypeDescription<Button> type) {
    type.Base<Selectable>().Fields<&Button::onClick>().Methods<&Button::Click>();
}
DESCRIBED_TYPE(Button, "Hostside.Button")

void Button::Click() {
    // Copied, since these calls may destroy the button.
    const EventList calls = onClick;
    Clicked.Raise();
    calls.Invoke();
}

void Button::OnPointerClick(PointerEvent &event) {
    // The check belongs to the pointer only: a direct call of Click() runs the handlers whether or
    // not the button may be used.
    if (event.button == PointerButton::Left && MayBeUsed())
        Click();
}

}
