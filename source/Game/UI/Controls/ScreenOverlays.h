#pragma once

#include "Game/UI/Motion/RisingMessage.h"

#include "Foundation/Signal.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Hostside {
class Animator;
class Label;
}

// Overlays that a screen shows for a moment, without a popup.
namespace Tarrowby {

// An overlay with a yes-or-no question. Designers wire its two buttons to OnYesButton and OnNoButton.
class YesNoMessageController final : public Component {
public:
    // Called with each answer of the player. It stays set afterwards.
    Delegate<void(bool isYes)> OnComplete;

    void Show() { SetShown(true); }
    void Hide() { SetShown(false); }
    void OnYesButton() { Complete(true); }
    void OnNoButton() { Complete(false); }
    void Complete(bool result);

    static void Describe(TypeDescription<YesNoMessageController> type);

protected:
    void OnCreated() override { Hide(); }

private:
    void SetShown(bool isShown);
};

// An overlay with an explanation. Its animator has the states "Show" and "Hide", whose clips call OnShowComplete and
// OnHideComplete at their ends.
class PopupInfoOverlay final : public Component {
public:
    Hostside::CanvasGroup *CanvasGroup() const { return canvasGroup.Get(); }
    Hostside::Animator *Animator() const { return animator.Get(); }

    void Show();
    void OnShowComplete();
    void Hide();
    void OnHideComplete();

    static void Describe(TypeDescription<PopupInfoOverlay> type);

private:
    Ref<Hostside::CanvasGroup> canvasGroup;
    Ref<Hostside::Animator> animator;
};

// A line of text that rises and fades.
class OverlayMessageComponent final : public Component {
public:
    // Ignored while another message is seen.
    void ShowMessage(const std::string &text);

    static void Describe(TypeDescription<OverlayMessageComponent> type);

protected:
    void OnCreated() override;

private:
    Ref<Label> overlayMessageText;
    float messageTweenY = 85;
    float totalDuration = 1;

    RisingMessage message;
};

}
