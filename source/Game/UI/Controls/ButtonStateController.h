#pragma once

#include "Hostside/Canvas/Selectable.h"

namespace Hostside {
class ClipPlayer;
class Label;
}

namespace Tarrowby {

class ButtonHighlight;

// How a button looks under the pointer, pressed and switched off, and how it breathes while it waits. Clicks come from
// the button beside it.
class ButtonStateController : public Component,
                              public IPointerDownHandler,
                              public IPointerUpHandler,
                              public IPointerEnterHandler,
                              public IPointerExitHandler,
                              public ISelectHandler,
                              public ICanvasGroupObserver {
public:
    enum class SelectionState : int32_t { Normal, Highlighted, Pressed, Disabled };

    // The owner's switch, which is also that of the button.
    bool Interactable() const { return interactable; }
    void SetInteractable(bool is);
    // Whether the groups above allow it too.
    virtual bool IsInteractable() const { return groupsAllowInteraction && interactable; }
    bool IsPressed() const { return IsActiveAndEnabled() && isPointerInside && isPointerDown; }
    // Not just after it was pressed itself.
    bool IsHighlighted(const PointerEvent *event) const;

    bool StartPulseOnEnable() const { return startPulseOnEnable; }
    void SetStartPulseOnEnable(bool does) { startPulseOnEnable = does; }
    void StartPulse();
    // The scale stays where it is.
    void StopPulse() { std::exchange(pulseRoutine, {}).Stop(); }
    void StartEffectAnimation();
    void StopEffectAnimation();

    // None changes nothing.
    void SetOutlineMaterial(Material *material);
    // These concern the list of highlights only.
    void ButtonListDesaturate(float amount);
    void ButtonListHighlight(float amount);
    void ButtonListDesaturateHighlight(float desaturate, float highlight);
    void UpdateButtonListHighlight();

    void OnPointerDown(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
    void OnPointerEnter(PointerEvent &event) override;
    void OnPointerExit(PointerEvent &event) override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnCanvasGroupChanged() override;

    static void Describe(TypeDescription<ButtonStateController> type);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

    // The look at rest.
    virtual void InstantClearState();
    virtual void DoStateTransition(SelectionState state, bool instant);
    void UpdateSelectionState(const PointerEvent *event);
    // One that is switched off keeps its look.
    void EvaluateAndTransitionToSelectionState(const PointerEvent *event);
    void InternalEvaluateAndTransitionToSelectionState(bool instant);

    virtual Routine PulseButtonRoutine();
    // It is left alone.
    bool MayPulse() const;
    void ShowPulse(float time) const;

private:
    void SetScale(float offset) const;
    // No desaturation leaves it as it is.
    void ShowHighlight(float highlight, std::optional<float> desaturate, bool withList);

    bool interactable = true;
    Ref<Button> button;
    // What is scaled.
    Ref<RectTransform> rootTransform;
    // Plays while it is enabled.
    Ref<ClipPlayer> effectAnimation;

    Ref<ButtonHighlight> buttonHighlight;
    bool useButtonHighlightList = false;
    std::vector<Ref<ButtonHighlight>> buttonHighlights;
    // It grows by so much under the pointer, and shrinks when pressed.
    float scaleOffset = 0.05f;
    float highlightAmount = 0.12f;
    // It neither grows nor stops pulsing under the pointer.
    bool highlightOnly = false;
    bool noScaleOnPress = false;
    bool grayOnDisable = true;
    Ref<Label> buttonText;
    Ref<Material> onDisableFontMaterial;

    bool startPulseOnEnable = false;
    // In seconds; the duration is that from the smallest to the largest.
    float startPulseDelay = 1;
    float duration = 0.8f;
    // How much it grows in a second.
    float pulseScaleOffset = 0.06f;

    SelectionState currentSelectionState = SelectionState::Normal;
    bool groupsAllowInteraction = true;
    bool isPointerInside = false;
    bool isPointerDown = false;
    bool hasSelection = false;
    Ref<Material> originalTextMaterial;
    Routine pulseRoutine;
};

// Passes over clicks while input is blocked. Every popup blocks it, so this is for the HUD only.
class BlockadeRespectingButton final : public Button {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<BlockadeRespectingButton> type);
};

}
