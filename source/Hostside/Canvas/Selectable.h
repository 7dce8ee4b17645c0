#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/EventList.h"

#include <array>
#include <string>

namespace Hostside {

enum class SelectionState { Normal, Highlighted, Pressed, Selected, Disabled };

// How a widget shows its state: its graphic is tinted or shows another sprite, or the animator on its object gets the
// state's name as a trigger.
enum class StateTransition { None, ColorTint, SpriteSwap, Animation };

// The base of everything that can be pressed.
class Selectable : public RectComponent,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public IPointerEnterHandler,
                   public IPointerExitHandler,
                   public ISelectHandler,
                   public ICanvasGroupObserver {
public:
    ~Selectable() override;

    // Interactable is the widget's own switch. IsInteractable also asks whether the canvas groups around the widget
    // allow it.
    bool Interactable() const { return interactable; }
    void SetInteractable(bool is);
    bool IsInteractable() const { return interactable && groupsAllow; }

    SelectionState State() const;

    StateTransition Transition() const { return transition; }
    void SetTransition(StateTransition newTransition);
    // The graphic that shows the state; by default the one on the same object.
    Graphic *TargetGraphic() const;
    void SetTargetGraphic(Graphic *graphic);
    void SetStateColor(SelectionState state, const Color &color);
    // Null shows the usual sprite.
    void SetStateSprite(SelectionState state, Sprite *sprite);

    void OnPointerDown(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
    void OnPointerEnter(PointerEvent &event) override;
    void OnPointerExit(PointerEvent &event) override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnCanvasGroupChanged() override;

    static void Describe(TypeDescription<Selectable> type);

    void OnFieldsChanged() override { ShowState(true); }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

    // Shows the state if it has changed; without fading if `isInstant` is true.
    virtual void ShowState(bool isInstant);
    bool MayBeUsed() const { return IsActiveAndEnabled() && IsInteractable(); }

private:
    Routine FadeTint(Color to);

    bool interactable = true;
    StateTransition transition = StateTransition::ColorTint;
    Ref<Graphic> targetGraphic;
    // One colour for each state, in their order.
    std::array<Color, 5> colors{Color::White, Color(0.96f, 0.96f, 0.96f), Color(0.78f, 0.78f, 0.78f), Color::White,
                                Color(0.78f, 0.78f, 0.78f, 0.5f)};
    std::array<Ref<Sprite>, 5> sprites;
    float fadeDuration = 0.1f;

    bool groupsAllow = true;
    bool isPointerInside = false;
    bool isPointerDown = false;
    bool isSelected = false;
    SelectionState shown = SelectionState::Normal;
    Routine fading;
};

class Button : public Selectable, public IPointerClickHandler {
public:
    ~Button() override;

    Signal<Button> Clicked;

    // Does what a click does, even if the button may not be used.
    void Click();

    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<Button> type);

private:
    EventList onClick;
};

}

using namespace Hostside;
