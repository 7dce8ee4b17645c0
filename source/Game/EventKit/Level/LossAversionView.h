#pragma once

#include "Game/EventKit/Level/AbstractLossAversionEventComponent.h"

#include "Foundation/Signal.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class BaseUIDifficultySkinComponent;

struct LossAversionViewData {
    // Null once the event is gone.
    Ref<AbstractLossAversionEventComponent> LossAversionEventComponent;
    Action OnBackButton;
};

// The panel in the out-of-moves popup that tells what the player would lose in a live event. It slides in by itself;
// the clip with which it slides out calls OnHideAnimationComplete. Events that have more to show derive from it.
class LossAversionView : public Component {
public:
    static constexpr std::string_view HIDE_TRIGGER = "Hide";
    static constexpr std::string_view SHOW_TRIGGER = "Show";
    static constexpr std::string_view BACK_BUTTON_HIDE_TRIGGER = "Hide";
    static constexpr std::string_view BACK_BUTTON_SHOW_TRIGGER = "Show";

    virtual void Initialize(const LossAversionViewData &data);
    virtual void Hide() { animator->SetTrigger(HIDE_TRIGGER); }
    virtual void Show() { animator->SetTrigger(SHOW_TRIGGER); }
    void HideAndDestroy();

    // These two do nothing if the configuration wants no back button.
    void ShowBackButton() const { TriggerBackButton(BACK_BUTTON_SHOW_TRIGGER); }
    void HideBackButton() const { TriggerBackButton(BACK_BUTTON_HIDE_TRIGGER); }
    static bool BackButtonEnabled();

    void OnHideAnimationComplete() const;
    void OnBackButtonPress() const;

    static void Describe(TypeDescription<LossAversionView> type);

protected:
    void OnDestroyed() override { onHideCompleteAction = {}; }

    const LossAversionViewData &ViewData() const { return lossAversionViewData; }
    void SetDescription(std::string_view text) const { descriptionText->SetText(text); }

private:
    void TriggerBackButton(std::string_view trigger) const;

    Ref<Label> titleText;
    Ref<Label> descriptionText;
    Ref<Animator> animator;
    // Null if the popup has the back button, not this panel.
    Ref<Animator> backButtonAnimator;
    Ref<BaseUIDifficultySkinComponent> uiDifficultySkinComponent;
    Ref<Image> titleBarImage;

    Action onHideCompleteAction;
    LossAversionViewData lossAversionViewData;
};

}
