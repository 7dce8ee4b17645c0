/*
 * Runs the friends' panel, its tab's counter and its invite button. Displaying the panel binds the
 * list and decides whether the progress bar and the button appear; displaying the tab works out
 * the counter. A click on the button goes to DeepLinkInviteHelper, whose answer comes back to
 * OnShared. The invitation rewards are looked up afresh each time, because there may be none.
 */
#include "Game/Friends/FriendsPanelComponent.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/Friends/DeepLinkInviteHelper.h"
#include "Game/Invites/IInviteFlowModel.h"
#include "Game/Invites/IInviteFlowProgressBar.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// Null while there are no rewards for invitations.
static IInviteFlowModel *Invites() { return FindFirstAchievement<IInviteFlowModel>(); }

// --- The invite button ---

void InviteButtonComponent::ShowInLayout() const {
    // The layout element is optional; without it the button is still shown and hidden through its
    // scene object.
    if (layoutElement)
        layoutElement->SetIgnoresLayout(false);
}

void InviteButtonComponent::HideFromLayout() const {
    if (layoutElement)
        layoutElement->SetIgnoresLayout(true);
}

void InviteButtonComponent::OnButtonClicked() {
    // OnShared isn't called if the profile has no id, because ShareInvite then stops without a
    // link.
    DeepLinkInviteHelper::ShareInvite(Delegate(this, &InviteButtonComponent::OnShared));
}

using InviteSentPopupConfig = PlainEventPopupConfig<CanvasViewType::INVITE_FLOW_INVITE_SENT_POPUP>;

// Tells the player that his invitation has gone out. An Android phone doesn't say whether he has chosen somebody, so
// there the popup opens in any case.
void InviteButtonComponent::OnShared(bool isShared) {
    // Without rewards for invitations no popup opens, on Android either.
    const auto popups = Services::Popup();
    // Opens the popup only once, even after a second tap.
    if (Invites() && (isShared || Platform::IsAndroid) &&
        !dynamic_cast<InviteSentPopupConfig *>(popups->CurrentPopupConfig().get()))
        popups->DisplayImmediate(std::make_shared<InviteSentPopupConfig>());
}

// --- The panel ---

void FriendsPanelComponent::OnPanelDisplayed() {
    // Opening the panel hides the tab's counter; the next OnTabDisplayed works it out again.
    notificationPipObject->SetActive(false);
    friendsList->Bind();
    const IInviteFlowModel *invites = Invites();
    // The bar needs an active invitation model with a tier still to fill, so it goes away when the
    // last one is full.
    progressBar->SetShown(invites && invites->IsActive() && invites->HasTierToFill());
    // An empty id hides the button as well as the setting does, since no link could be made and a
    // click would do nothing.
    ShowInviteButton(Services::Config()->Get<WendalSmallFeatureConfig>()->inviteShareEnabled &&
                     !PlayerProfileUtil::StoredProfile()->Id.empty());
}

void FriendsPanelComponent::OnTabDisplayed() {
    IInviteFlowModel *invites = Invites();
    // Counts the invitations fulfilled since the last seen number: with 5 fulfilled and 3 seen,
    // the tab shows 2. Without an active model the count is 0.
    const int32_t count =
        invites && invites->IsActive() ? invites->FulfilledInvites() - invites->PipLastSeenFulfilledInvites() : 0;
    notificationCountText->SetText(ToText(count));
    // The text is set in any case, but zero or a negative difference keeps the counter hidden.
    notificationPipObject->SetActive(count > 0);
}

void FriendsPanelComponent::ShowInviteButton(bool isShown) const {
    if (isShown)
        inviteButton->ShowInLayout();
    else
        inviteButton->HideFromLayout();
    // The layout flag and the active state are changed together, so that a hidden button leaves no
    // gap and a shown one has its place.
    inviteButton->Host()->SetActive(isShown);
}

void InviteButtonComponent::Describe(TypeDescription<InviteButtonComponent> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&InviteButtonComponent::layoutElement>()
        .Methods<&InviteButtonComponent::OnButtonClicked>();
}
void FriendsPanelComponent::Describe(TypeDescription<FriendsPanelComponent> type) {
    type.Base<AbstractBindableComponent>()
        .Interface<IFriendsPanelComponent>()
        .Fields<&FriendsPanelComponent::progressBar, &FriendsPanelComponent::notificationPipObject,
                &FriendsPanelComponent::notificationCountText, &FriendsPanelComponent::friendsList,
                &FriendsPanelComponent::inviteButton>();
}
DESCRIBED_TYPE(InviteButtonComponent, "Tarrowby.InviteButtonComponent")
DESCRIBED_TYPE(FriendsPanelComponent, "Tarrowby.FriendsPanelComponent")

}
