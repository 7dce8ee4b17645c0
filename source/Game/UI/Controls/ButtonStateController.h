#pragma once

#include "Hostside/Canvas/Selectable.h"

namespace Hostside {
class ClipPlayer;
class Label;
}

namespace Tarrowby {

class ButtonHighlight;

// Shows whether a button is highlighted, pressed or disabled, and can make it pulse. The Button on the same object
// handles clicks.
class ButtonStateController : public Component,
                              public IPointerDownHandler,
                              public IPointerUpHandler,
                              public IPointerEnterHandler,
                              public IPointerExitHandler,
                              public ISelectHandler,
                              public ICanvasGroupObserver {
public:
    enum class SelectionState : int32_t { Normal, Highlighted, Pressed, Disabled };

    // Whether the button is switched on. The setter also switches the Button on the same object.
    bool Interactable() const { return interactable; }
    void SetInteractable(bool is);
    // Whether the button is switched on, and the canvas groups above it allow interaction, too.
    virtual bool IsInteractable() const { return groupsAllowInteraction && interactable; }
    bool IsPressed() const { return IsActiveAndEnabled() && isPointerInside && isPointerDown; }
    // Whether the button is selected or under the pointer, but not pressed.
    bool IsHighlighted(const PointerEvent *event) const;

    bool StartPulseOnEnable() const { return startPulseOnEnable; }
    void SetStartPulseOnEnable(bool does) { startPulseOnEnable = does; }
    void StartPulse();
    // Keeps the current scale.
    void StopPulse() { std::exchange(pulseRoutine, {}).Stop(); }
    void StartEffectAnimation();
    void StopEffectAnimation();

    // Null changes nothing.
    void SetOutlineMaterial(Material *material);
    // These functions change the highlights in buttonHighlights, but not buttonHighlight.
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

    // Shows the button at once as it looks when nothing touches it.
    virtual void InstantClearState();
    virtual void DoStateTransition(SelectionState state, bool instant);
    void UpdateSelectionState(const PointerEvent *event);
    // Shows the state that follows from the event. Does nothing while the button is switched off.
    void EvaluateAndTransitionToSelectionState(const PointerEvent *event);
    void InternalEvaluateAndTransitionToSelectionState(bool instant);

    virtual Routine PulseButtonRoutine();
    // Whether the button can be used, isn't selected and, unless highlightOnly is true, isn't under the pointer.
    bool MayPulse() const;
    void ShowPulse(float time) const;

private:
    void SetScale(float offset) const;
    // If desaturate is nullopt, the desaturation doesn't change. If withList is true, buttonHighlights change, too.
    void ShowHighlight(float highlight, std::optional<float> desaturate, bool withList);

    bool interactable = true;
    Ref<Button> button;
    // The object that is scaled.
    Ref<RectTransform> rootTransform;
    // Plays while the button is enabled.
    Ref<ClipPlayer> effectAnimation;

    Ref<ButtonHighlight> buttonHighlight;
    bool useButtonHighlightList = false;
    std::vector<Ref<ButtonHighlight>> buttonHighlights;
    // By how much the button grows under the pointer, and shrinks when pressed.
    float scaleOffset = 0.05f;
    float highlightAmount = 0.12f;
    // If true, the button neither grows nor stops pulsing under the pointer.
    bool highlightOnly = false;
    bool noScaleOnPress = false;
    bool grayOnDisable = true;
    Ref<Label> buttonText;
    Ref<Material> onDisableFontMaterial;

    bool startPulseOnEnable = false;
    // In seconds. duration is the time from the smallest size to the largest.
    float startPulseDelay = 1;
    float duration = 0.8f;
    // By how much the button's scale rises per second while it grows. It shrinks as fast.
    float pulseScaleOffset = 0.06f;

    SelectionState currentSelectionState = SelectionState::Normal;
    bool groupsAllowInteraction = true;
    bool isPointerInside = false;
    bool isPointerDown = false;
    bool hasSelection = false;
    Ref<Material> originalTextMaterial;
    Routine pulseRoutine;
};

// Ignores clicks while input is blocked. Every popup blocks it, so this is for the HUD only.
class BlockadeRespectingButton final : public Button {
public:
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<BlockadeRespectingButton> type);
};

}
