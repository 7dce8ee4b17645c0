/*
 * Shows and hides three kinds of overlay. The question switches its canvas group at once, and
 * hides itself before it reports an answer. The explanation leaves the timing to its animator:
 * Show and Hide only start clips, and the two completion methods then switch touches. The message
 * picks the object that is to move when it is created, and later only passes on texts.
 */
#include "Game/UI/Controls/ScreenOverlays.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The two flags change together, so that a hidden overlay neither reacts to touches nor keeps them
// from what lies below.
static void SetTouchable(CanvasGroup &group, bool is) {
    group.SetInteractable(is);
    group.SetBlocksRaycasts(is);
}

void YesNoMessageController::SetShown(bool isShown) {
    // Adds the group if the object has none, so the Hide in OnCreated works without any setup.
    CanvasGroup &group = *GetOrAddComponent<CanvasGroup>();
    group.SetAlpha(isShown ? 1 : 0);
    SetTouchable(group, isShown);
}

void YesNoMessageController::Complete(bool result) {
    // Hides before the callback, so that a callback which shows the next question isn't undone.
    Hide();
    // A copy, since the callback may set another one.
    const auto answer = OnComplete;
    answer(result);
}

void PopupInfoOverlay::Show() {
    // Touches stay as they are until OnShowComplete, so after a finished hide the buttons can't be
    // pressed while the overlay is still appearing.
    canvasGroup->SetAlpha(1);
    animator->Play("Show");
}

void PopupInfoOverlay::OnShowComplete() { SetTouchable(*canvasGroup, true); }
void PopupInfoOverlay::Hide() { animator->Play("Hide"); }

// Called at the end of the clip, since an alpha of 0 any earlier would cut the animation short.
// Until then the overlay still takes touches.
void PopupInfoOverlay::OnHideComplete() {
    canvasGroup->SetAlpha(0);
    SetTouchable(*canvasGroup, false);
}

void OverlayMessageComponent::OnCreated() {
    // With a text inside a row inside a panel of this object, the loop climbs from the text to the
    // panel, and the panel moves. A text on this object itself or outside it is left as it is,
    // since the climb would never meet this object.
    Transform *stand = overlayMessageText ? overlayMessageText->GetTransform() : nullptr;
    // Lets the text's background rise with it: what moves is the direct child of this object that holds the text.
    if (stand && stand != GetTransform() && stand->IsChildOf(GetTransform()))
        while (stand->Parent() != GetTransform())
            stand = stand->Parent();
    message.SetUp(overlayMessageText, stand);
}

void OverlayMessageComponent::ShowMessage(const std::string &text) { message.Show(text, messageTweenY, totalDuration); }

void YesNoMessageController::Describe(TypeDescription<YesNoMessageController> type) {
    type.Base<Component>()
        .Methods<&YesNoMessageController::Show, &YesNoMessageController::Hide, &YesNoMessageController::OnYesButton,
                 &YesNoMessageController::OnNoButton, &YesNoMessageController::Complete>();
}
void PopupInfoOverlay::Describe(TypeDescription<PopupInfoOverlay> type) {
    type.Base<Component>()
        .Fields<&PopupInfoOverlay::canvasGroup, &PopupInfoOverlay::animator>()
        .Methods<&PopupInfoOverlay::Show, &PopupInfoOverlay::OnShowComplete, &PopupInfoOverlay::Hide,
                 &PopupInfoOverlay::OnHideComplete>();
}
void OverlayMessageComponent::Describe(TypeDescription<OverlayMessageComponent> type) {
    type.Base<Component>()
        .Fields<&OverlayMessageComponent::overlayMessageText, &OverlayMessageComponent::messageTweenY,
                &OverlayMessageComponent::totalDuration>()
        .Methods<&OverlayMessageComponent::ShowMessage>();
}

DESCRIBED_TYPE(YesNoMessageController, "Tarrowby.YesNoMessageController")
DESCRIBED_TYPE(PopupInfoOverlay, "Tarrowby.PopupInfoOverlay")
DESCRIBED_TYPE(OverlayMessageComponent, "Tarrowby.OverlayMessageComponent")

}
