#include "Game/UI/Controls/ScreenOverlays.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

static void SetTouchable(CanvasGroup &group, bool is) {
    group.SetInteractable(is);
    group.SetBlocksRaycasts(is);
}

void YesNoMessageController::SetShown(bool isShown) {
    CanvasGroup &group = *GetOrAddComponent<CanvasGroup>();
    group.SetAlpha(isShown ? 1 : 0);
    SetTouchable(group, isShown);
}

void YesNoMessageController::Complete(bool result) {
    Hide();
    // It may set another one.
    const auto answer = OnComplete;
    answer(result);
}

void PopupInfoOverlay::Show() {
    canvasGroup->SetAlpha(1);
    animator->Play("Show");
}

void PopupInfoOverlay::OnShowComplete() { SetTouchable(*canvasGroup, true); }
void PopupInfoOverlay::Hide() { animator->Play("Hide"); }

void PopupInfoOverlay::OnHideComplete() {
    canvasGroup->SetAlpha(0);
    SetTouchable(*canvasGroup, false);
}

void OverlayMessageComponent::OnCreated() {
    if (overlayMessageText)
        messageTextLocalStartY = overlayMessageText->GetTransform()->LocalPosition().y;
}

void OverlayMessageComponent::ShowMessage(const std::string &message) {
    if (!overlayMessageText || !rising.IsOver())
        return;
    overlayMessageText->SetText(message);
    overlayMessageText->Host()->SetActive(true);
    // It has to end also when the screen is hidden meanwhile.
    rising = Norvex::Services::Async()->StartRoutine(Rise());
}

Routine OverlayMessageComponent::Rise() {
    for (float left = totalDuration; left > 0; left -= FrameTime::Delta()) {
        const float rest = left / totalDuration;
        Pose(std::min(2 * rest, 1.0f), messageTweenY * (1 - rest * rest * rest));
        co_await NextFrame();
    }
    overlayMessageText->Host()->SetActive(false);
    Pose(1, 0);
}

void OverlayMessageComponent::Pose(float alpha, float height) {
    overlayMessageText->SetColor(overlayMessageText->Color().WithAlpha(alpha));
    Vector3 position = overlayMessageText->GetTransform()->LocalPosition();
    position.y = messageTextLocalStartY + height;
    overlayMessageText->GetTransform()->SetLocalPosition(position);
}

void YesNoMessageController::Describe(TypeDescription<YesNoMessageController> type) {
    type.Base<Component>()
        .Method<&YesNoMessageController::Show>("Show")
        .Method<&YesNoMessageController::Hide>("Hide")
        .Method<&YesNoMessageController::OnYesButton>("OnYesButton")
        .Method<&YesNoMessageController::OnNoButton>("OnNoButton")
        .Method<&YesNoMessageController::Complete>("Complete");
}
void PopupInfoOverlay::Describe(TypeDescription<PopupInfoOverlay> type) {
    type.Base<Component>()
        .Field<&PopupInfoOverlay::canvasGroup>("canvasGroup")
        .Field<&PopupInfoOverlay::animator>("animator")
        .Method<&PopupInfoOverlay::Show>("Show")
        .Method<&PopupInfoOverlay::OnShowComplete>("OnShowComplete")
        .Method<&PopupInfoOverlay::Hide>("Hide")
        .Method<&PopupInfoOverlay::OnHideComplete>("OnHideComplete");
}
void OverlayMessageComponent::Describe(TypeDescription<OverlayMessageComponent> type) {
    type.Base<Component>()
        .Field<&OverlayMessageComponent::overlayMessageText>("overlayMessageText")
        .Field<&OverlayMessageComponent::messageTweenY>("messageTweenY")
        .Field<&OverlayMessageComponent::totalDuration>("totalDuration")
        .Method<&OverlayMessageComponent::ShowMessage>("ShowMessage");
}

DESCRIBED_TYPE(YesNoMessageController, "Tarrowby.YesNoMessageController")
DESCRIBED_TYPE(PopupInfoOverlay, "Tarrowby.PopupInfoOverlay")
DESCRIBED_TYPE(OverlayMessageComponent, "Tarrowby.OverlayMessageComponent")

}
