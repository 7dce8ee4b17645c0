#pragma once

#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/EventList.h"

// Components that each turn a touch into one action.
namespace Tarrowby {

class ISocialPanel;

// Calls OnPress when the finger comes down, not when it lifts.
class OnClickForMouseDown final : public Component, public IPointerDownHandler {
public:
    EventList OnPress;

    void OnPointerDown(PointerEvent &) override { OnPress.Invoke(); }

    static void Describe(TypeDescription<OnClickForMouseDown> type);
};

// Closes the social panel at a click, unless input is blocked.
class CloseSocialPanelOnBackgroundClick final : public Component, public IPointerClickHandler {
public:
    Ref<ISocialPanel> socialPanel;

    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<CloseSocialPanelOnBackgroundClick> type);
};

// Opens the popup that explains the game. Wire a button to ShowPopup.
class HowToPlayButton final : public Component {
public:
    void ShowPopup();

    static void Describe(TypeDescription<HowToPlayButton> type);
};

}
