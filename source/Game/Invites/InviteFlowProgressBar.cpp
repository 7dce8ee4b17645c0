/*
 * Draws the progress towards the current invite tier and pays the tier out once it is full.
 * Showing the bar runs ShowPresentTier, which binds the views, marks the bar as seen and tries to
 * pay. After a payment the tier goes up, and when the reward popup completes, ShowPresentTier runs
 * again, so several full tiers are paid one after another.
 */
#include "Game/Invites/InviteFlowProgressBar.h"

#include "Game/Invites/InviteFlowModel.h"
#include "Game/Invites/InviteFlowPopups.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

InviteFlowModel *InviteFlowProgressBar::Model() { return FindFirstAchievement<InviteFlowModel>(); }

void InviteFlowProgressBar::Bind() {
    const InviteFlowModel *model = Model();
    if (!model || !model->HasTierToFill())
        return;
    // Caps the count at the requirement: 7 invites for a tier of 5 give a fill of 1.0 and the text
    // "5/5", while 2 give 0.4 and "2/5".
    const int32_t required = model->GetTierInvitesReq(model->CurrentTier());
    const int32_t done = std::min(model->FulfilledInvites(), required);
    progressSlider->SetFillAmount(float(done) / float(required));
    progressText->SetText(Format("{0}/{1}", done, required));

    const RewardModels rewards = model->GetTierRewards(model->CurrentTier());
    // Clears the icon of the previous tier first, since only a single reward displays it again.
    // Several rewards show the gift box instead and go to the tooltip, which is placed by the
    // icon's transform.
    rewardIconView->Dismiss();
    giftBoxObject->SetActive(rewards.size() > 1);
    if (rewards.size() == 1) {
        rewardIconView->UpdateViewData(&rewards.front(), true);
        rewardIconView->Display();
    } else {
        genericRewardTooltip->UpdateViewData(rewards, rewardIconView->GetComponent<RectTransform>(),
                                             RewardHolderView::RewardTextFormat::RewardFormatter,
                                             IRewardService::UNSEEDED);
    }
}

void InviteFlowProgressBar::TryShowRewards() {
    InviteFlowModel *model = Model();
    // Stops the chain of payments: a tier that isn't full yet, or no tier left to fill, ends it
    // here.
    if (!model || !model->HasTierToFill() || model->FulfilledInvites() < model->GetTierInvitesReq(model->CurrentTier()))
        return;
    IRewardSource *source = model->RewardSource();
    // The payment's key and the rewards are both read before TierUp, because CurrentTier would
    // name the next tier afterwards.
    PaidOnce::Pay(PaidOnce::PRIZE, Format("{0}/after {1}", model->Id(), model->InvitesUsedUp()),
                  [&] { ServiceRef<IRewardService>()->ApplyAll(model->GetTierRewards(model->CurrentTier()), source); });
    model->TierUp();
    if (const ServiceRef<IRewardFlowManager> flow; flow->HasRewards({source}))
        flow->ShowPopup({source}, {.onComplete = Delegate(this, &InviteFlowProgressBar::ShowPresentTier)});
}

void InviteFlowProgressBar::ShowPresentTier() {
    Bind();
    if (InviteFlowModel *model = Model())
        model->MarkProgressBarSeen();
    TryShowRewards();
}

void InviteFlowProgressBar::SetShown(bool isShown) {
    // The layout element is optional. A hidden bar is also taken out of the layout, so that it
    // leaves no gap.
    if (layoutElement)
        layoutElement->SetIgnoresLayout(!isShown);
    Host()->SetActive(isShown);
    if (isShown)
        ShowPresentTier();
}

void InviteFlowProgressBar::OnTooltipButtonClicked() {
    // A single reward is already visible as the icon, so the tooltip opens only for two or more.
    if (const InviteFlowModel *model = Model(); model && model->GetTierRewards(model->CurrentTier()).size() > 1)
        genericRewardTooltip->Show();
}

void InviteFlowProgressBar::OnInfoButtonClicked() {
    const auto popups = Services::Popup();
    const InviteFlowModel *model = Model();
    // Two quick taps must not open the popup twice.
    if (model && !dynamic_cast<InviteFlowInfoPopupConfig *>(popups->CurrentPopupConfig().get()))
        popups->DisplayImmediate(std::make_shared<InviteFlowInfoPopupConfig>(model->InviteFulfillmentLevel()));
}

void InviteFlowProgressBar::Describe(TypeDescription<InviteFlowProgressBar> type) {
    type.Base<AbstractBindableComponent>()
        .Interface<IInviteFlowProgressBar>()
        .Fields<&InviteFlowProgressBar::rewardIconView, &InviteFlowProgressBar::giftBoxObject,
                &InviteFlowProgressBar::progressSlider, &InviteFlowProgressBar::progressText,
                &InviteFlowProgressBar::genericRewardTooltip, &InviteFlowProgressBar::layoutElement>()
        .Methods<&InviteFlowProgressBar::OnTooltipButtonClicked, &InviteFlowProgressBar::OnInfoButtonClicked>();
}
DESCRIBED_TYPE(InviteFlowProgressBar, "Tarrowby.InviteFlowProgressBar")

}
