/*
 * Turns pointer, selection and canvas group events into one of four looks, made of scale,
 * highlight, desaturation and text material. The handlers first record the event in flags, then
 * UpdateSelectionState derives the state from them and DoStateTransition shows it. The Disabled
 * look is not stored but chosen at the moment of showing, so the last state is still there when
 * the button can be used again. The pulse routine writes the same scale as the states do, and
 * MayPulse keeps it from writing while the button is selected or can't be used.
 */
#include "Game/UI/Controls/ButtonStateController.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/Yielders.h"
#include "Foundation/Describe.h"
#include "Game/UI/Controls/ButtonHighlight.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

void ButtonStateController::OnCreated() {
    if (buttonText)
        originalTextMaterial = buttonText->SharedMaterial();
    // Only false is passed on here. If interactable is true, the Button keeps its own setting.
    if (button && !interactable)
        button->SetInteractable(false);
}

void ButtonStateController::OnEnabled() {
    // This must come before InstantClearState, which chooses the look by IsInteractable.
    groupsAllowInteraction = CanvasGroup::AllowInteraction(*this);
    InstantClearState();
    if (startPulseOnEnable)
        StartPulse();
    StartEffectAnimation();
}

void ButtonStateController::OnDisabled() {
    // Reset here, since a disabled button isn't notified when the pointer leaves.
    isPointerInside = isPointerDown = hasSelection = false;
    currentSelectionState = SelectionState::Normal;
    // The pulse stops before the scale is reset, because StopPulse leaves the scale wherever the
    // pulse had brought it.
    StopPulse();
    StopEffectAnimation();
    InstantClearState();
}

void ButtonStateController::SetInteractable(bool is) {
    if (std::exchange(interactable, is) == is)
        return;
    if (button)
        button->SetInteractable(is);
    if (is)
        UpdateSelectionState(nullptr);
    else if (EventSystem *events = EventSystem::Current(); events && events->SelectedObject() == Host())
        events->SetSelectedObject(nullptr);
    InternalEvaluateAndTransitionToSelectionState(true);
}

// --- The pointer ---

void ButtonStateController::OnPointerDown(PointerEvent &event) {
    if (event.button != PointerButton::Left)
        return;
    // A button that can't be used doesn't take the selection, but the press is still recorded
    // below.
    if (IsInteractable() && EventSystem::Current())
        EventSystem::Current()->SetSelectedObject(Host());
    isPointerDown = true;
    EvaluateAndTransitionToSelectionState(&event);
}

void ButtonStateController::OnPointerUp(PointerEvent &event) {
    if (event.button != PointerButton::Left)
        return;
    isPointerDown = false;
    EvaluateAndTransitionToSelectionState(&event);
}

void ButtonStateController::OnPointerEnter(PointerEvent &event) {
    isPointerInside = true;
    EvaluateAndTransitionToSelectionState(&event);
}

void ButtonStateController::OnPointerExit(PointerEvent &event) {
    // Dropping hasSelection here lets a clicked button pulse again once the pointer has left, even
    // though the event system isn't told to select something else.
    isPointerInside = hasSelection = false;
    EvaluateAndTransitionToSelectionState(&event);
}

void ButtonStateController::OnSelect() {
    hasSelection = true;
    EvaluateAndTransitionToSelectionState(nullptr);
}

void ButtonStateController::OnDeselect() {
    hasSelection = false;
    EvaluateAndTransitionToSelectionState(nullptr);
}

void ButtonStateController::OnCanvasGroupChanged() {
    const bool allow = CanvasGroup::AllowInteraction(*this);
    // Group changes that leave the answer the same cause no transition.
    if (std::exchange(groupsAllowInteraction, allow) != allow)
        InternalEvaluateAndTransitionToSelectionState(false);
}

bool ButtonStateController::IsHighlighted(const PointerEvent *event) const {
    if (!IsActiveAndEnabled() || IsPressed())
        return false;
    // Selection changes and SetInteractable bring no event, and then the pointer's position alone
    // decides.
    if (!event)
        return isPointerInside;
    // When the pointer is released, only pressHit still tells where the press began.
    const SceneObject *pressed = event->pressHit.object.Get();
    // A press that began within this button takes the highlight away. After a click, for example,
    // isPointerDown is false and isPointerInside is true, but pressHit is still on the button, so
    // it returns to Normal instead of Highlighted.
    if ((isPointerDown || isPointerInside) && pressed && pressed->GetTransform()->IsChildOf(GetTransform()))
        return false;
    // A pointer that arrives while something else is being pressed doesn't highlight the button.
    return (isPointerInside && !event->pressTarget) || hasSelection;
}

void ButtonStateController::UpdateSelectionState(const PointerEvent *event) {
    currentSelectionState = IsPressed()            ? SelectionState::Pressed
                            : IsHighlighted(event) ? SelectionState::Highlighted
                                                   : SelectionState::Normal;
}

void ButtonStateController::EvaluateAndTransitionToSelectionState(const PointerEvent *event) {
    // The handlers have already set their flags at this point, so nothing is lost for a later
    // evaluation.
    if (!IsActiveAndEnabled() || !IsInteractable())
        return;
    UpdateSelectionState(event);
    InternalEvaluateAndTransitionToSelectionState(false);
}

void ButtonStateController::InternalEvaluateAndTransitionToSelectionState(bool instant) {
    // An inactive button isn't treated as Disabled here; it passes on its stored state.
    DoStateTransition(IsActiveAndEnabled() && !IsInteractable() ? SelectionState::Disabled : currentSelectionState,
                      instant);
}

// --- Appearance ---

void ButtonStateController::DoStateTransition(SelectionState state, bool) {
    if (!Host()->IsActiveInHierarchy())
        return;
    switch (state) {
    case SelectionState::Normal:
        SetScale(0);
        break;
    case SelectionState::Highlighted:
        if (!highlightOnly)
            SetScale(scaleOffset);
        break;
    case SelectionState::Pressed:
        // While a pulse routine is held, the press shrinks the button from its present size: with
        // a scaleOffset of 0.05, a pulse at 1.02 goes to 0.97. Without a pulse the scale is set to
        // 0.95, whatever it was before.
        if (!noScaleOnPress && pulseRoutine && rootTransform)
            rootTransform->SetLocalScale(rootTransform->LocalScale() - Vector3::One * scaleOffset);
        else if (!noScaleOnPress)
            SetScale(-scaleOffset);
        break;
    case SelectionState::Disabled:
        SetScale(0);
        // Without grayOnDisable, the desaturation stays as it was. The return skips the shared
        // ending below, which would bring the colours and the usual text material back.
        ShowHighlight(0, grayOnDisable ? std::optional(1.0f) : std::nullopt, useButtonHighlightList);
        return SetOutlineMaterial(onDisableFontMaterial.Get());
    default:
        return InstantClearState();
    }
    // Pressed is highlighted as strongly as Highlighted. The desaturation of 0 undoes the gray of
    // an earlier Disabled state.
    ShowHighlight(state == SelectionState::Normal ? 0 : highlightAmount, 0, useButtonHighlightList);
    SetOutlineMaterial(originalTextMaterial.Get());
}

void ButtonStateController::InstantClearState() {
    // A usable button with highlightOnly keeps its present scale, so a stopped pulse can leave it
    // slightly larger or smaller than 1.
    if (!IsInteractable() || !highlightOnly)
        SetScale(0);
    // Here the text keeps its present material, too. The list is always included, whatever
    // useButtonHighlightList says.
    if (!IsInteractable() && !grayOnDisable)
        return ShowHighlight(0, std::nullopt, true);
    ShowHighlight(0, IsInteractable() ? 0 : 1, true);
    SetOutlineMaterial(IsInteractable() ? originalTextMaterial.Get() : onDisableFontMaterial.Get());
}

void ButtonStateController::SetScale(float offset) const {
    // Replaces the scale instead of adding to it: an offset of 0.05 gives 1.05 in width and
    // height, and 0 restores the normal size.
    if (rootTransform)
        rootTransform->SetLocalScale({1 + offset, 1 + offset, 1});
}

void ButtonStateController::ShowHighlight(float highlight, std::optional<float> desaturate, bool withList) {
    // The setters only store their amounts, so both are set before the update that shows them.
    if (withList) {
        ButtonListHighlight(highlight);
        if (desaturate)
            ButtonListDesaturate(*desaturate);
        UpdateButtonListHighlight();
    }
    if (!buttonHighlight)
        return;
    buttonHighlight->SetHighlightAmount(highlight);
    if (desaturate)
        buttonHighlight->SetDesaturateAmount(*desaturate);
    buttonHighlight->UpdateHighlight();
}

void ButtonStateController::SetOutlineMaterial(Material *material) {
    if (buttonText && material)
        buttonText->SetSharedMaterial(material);
}

void ButtonStateController::ButtonListDesaturate(float amount) {
    for (const Ref<ButtonHighlight> &target : buttonHighlights) {
        if (target)
            target->SetDesaturateAmount(amount);
    }
}

void ButtonStateController::ButtonListHighlight(float amount) {
    for (const Ref<ButtonHighlight> &target : buttonHighlights) {
        if (target)
            target->SetHighlightAmount(amount);
    }
}

void ButtonStateController::ButtonListDesaturateHighlight(float desaturate, float highlight) {
    ButtonListDesaturate(desaturate);
    ButtonListHighlight(highlight);
}

void ButtonStateController::UpdateButtonListHighlight() {
    for (const Ref<ButtonHighlight> &target : buttonHighlights) {
        if (target)
            target->UpdateHighlight();
    }
}

// --- Motion ---

void ButtonStateController::StartPulse() {
    // A second call changes nothing while a pulse runs or still waits for its delay.
    if (pulseRoutine.IsOver())
        pulseRoutine = StartRoutine(PulseButtonRoutine());
}

Routine ButtonStateController::PulseButtonRoutine() {
    co_await WaitForSeconds(startPulseDelay);
    // The time advances only in frames that may pulse, so an interrupted pulse goes on from the
    // same size. A duration of 0 or less ends the routine.
    for (float time = 0; duration > 0;) {
        if (MayPulse()) {
            ShowPulse(time);
            time += FrameTime::Delta();
        }
        co_await Norvex::Yielders::YieldNull();
    }
}

bool ButtonStateController::MayPulse() const {
    // The duration is tested here as well because overriding routines may loop without testing it.
    return duration > 0 && (highlightOnly || !isPointerInside) && !hasSelection && IsInteractable();
}

void ButtonStateController::ShowPulse(float time) const {
    // PingPong runs from 0 to duration and back. With a duration of 0.8 and a pulseScaleOffset of
    // 0.06, the scale is 0.976 at time 0, 1.024 at 0.8 and 0.976 again at 1.6.
    SetScale(pulseScaleOffset * (Math::PingPong(time, duration) - duration / 2));
}

void ButtonStateController::StartEffectAnimation() {
    if (effectAnimation)
        effectAnimation->Play();
}

void ButtonStateController::StopEffectAnimation() {
    if (!effectAnimation)
        return;
    // Rewinding and sampling put the animated objects back to the clip's first pose; stopping
    // alone would not ask for that.
    effectAnimation->Rewind();
    effectAnimation->Sample();
    effectAnimation->Stop();
}

void BlockadeRespectingButton::OnPointerClick(PointerEvent &event) {
    // A click during a blockade is dropped, not kept for later.
    if (!Norvex::Services::Blockade()->IsBlocked(Norvex::BlockadeType::Input))
        Button::OnPointerClick(event);
}

void ButtonStateController::Describe(TypeDescription<ButtonStateController> type) {
    using Self = ButtonStateController;
    type.Base<Component>()
        .Fields<&Self::interactable, &Self::button, &Self::rootTransform, &Self::effectAnimation,
                &Self::buttonHighlight, &Self::useButtonHighlightList, &Self::buttonHighlights, &Self::scaleOffset,
                &Self::highlightAmount, &Self::highlightOnly, &Self::noScaleOnPress, &Self::grayOnDisable,
                &Self::buttonText, &Self::onDisableFontMaterial, &Self::startPulseOnEnable, &Self::startPulseDelay,
                &Self::duration, &Self::pulseScaleOffset>()
        .Methods<&Self::SetInteractable, &Self::StartPulse, &Self::StopPulse, &Self::StartEffectAnimation,
                 &Self::StopEffectAnimation>();
}
void BlockadeRespectingButton::Describe(TypeDescription<BlockadeRespectingButton> type) { type.Base<Button>(); }

DESCRIBED_TYPE(ButtonStateController, "Tarrowby.ButtonStateController")
DESCRIBED_TYPE(BlockadeRespectingButton, "Tarrowby.BlockadeRespectingButton")

}
