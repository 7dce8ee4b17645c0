/*
 * Fills the invite popups and takes the player from them to the friends page. The two popups
 * derived from PopupBeforeFriends look up the invite model in Setup, mark themselves as seen there
 * and load the "profile" page ahead; without a model, Setup returns false. Their main button then
 * scrolls the map to that same page.
 */
#include "Game/Invites/InviteFlowPopups.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Events/FriendEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PageEvents.h"
#include "Game/Invites/InviteFlowModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::Services;

static InviteFlowModel *FindInviteTrack() { return FindFirstAchievement<InviteFlowModel>(); }

bool InviteFlowWelcomePopupConfig::Valid() const {
    return FindInviteTrack() && IAgeGateService::IsGranted(AgePermission::SocialNetworks);
}

// Withdraws the pre-level popup first, then scrolls to the page, and asks for the friends tab
// last, as the tab is on that page.
static void ScrollToFriendsPage() {
    Services::Event()->Dispatch<CancelRequestPreLevelPopup>();
    RequestIslandCanvasScrollToPage request;
    request.PageId = "profile";
    Services::Event()->Dispatch(request);
    Services::Event()->Dispatch<RequestFriendsTab>();
}

// This body is visible only in this file, so a popup with a new config type needs its
// instantiation here, or it won't link.
template <typename TConfig>
void PopupBeforeFriends<TConfig>::Affirmative() {
    // Replaces the whole list, so actions set on the config earlier are lost. This has to precede
    // the base call, which handles the tap.
    this->Config().affirmativeActions = {Action(&ScrollToFriendsPage)};
    BasePopup<TConfig>::Affirmative();
}

bool InviteFlowWelcomePopup::Setup() {
    InviteFlowModel *model = FindInviteTrack();
    if (!model)
        return false;
    inviteReqText->SetText(Services::Translation()->Translate(IF_DISCLAIMER, model->InviteFulfillmentLevel()));
    model->MarkWelcomePopupSeen();
    MakeMapPage::LoadAhead("profile");
    return true;
}

bool InviteFlowInfoPopup::Setup() {
    // The level comes from the config, which the opener fills, so this popup needs no model.
    inviteReqText->SetText(Services::Translation()->Translate(INFO_BULLET, Config().InviteFulfillmentLevel));
    return true;
}

bool InviteFlowInviteReceivedPopup::Setup() {
    InviteFlowModel *model = FindInviteTrack();
    // Unlike the welcome popup, this loads the page even without a model, and reports the failure
    // only at the end.
    if (model)
        model->MarkInviteReceivedAnimSeen();
    MakeMapPage::LoadAhead("profile");
    return model != nullptr;
}

void InviteFlowWelcomePopupConfig::Describe(TypeDescription<InviteFlowWelcomePopupConfig> type) {
    type.Base<PopupConfig>();
}
void InviteFlowInfoPopupConfig::Describe(TypeDescription<InviteFlowInfoPopupConfig> type) {
    type.Base<EventPopupConfig>().Fields<&InviteFlowInfoPopupConfig::InviteFulfillmentLevel>();
}
void InviteFlowWelcomePopup::Describe(TypeDescription<InviteFlowWelcomePopup> type) {
    type.Base<PopupBeforeFriends>().Fields<&InviteFlowWelcomePopup::inviteReqText>();
}
void InviteFlowInfoPopup::Describe(TypeDescription<InviteFlowInfoPopup> type) {
    type.Base<BasePopup>().Fields<&InviteFlowInfoPopup::inviteReqText>();
}
void InviteFlowInviteSentPopup::Describe(TypeDescription<InviteFlowInviteSentPopup> type) { type.Base<BasePopup>(); }
void InviteFlowInviteReceivedPopup::Describe(TypeDescription<InviteFlowInviteReceivedPopup> type) {
    type.Base<PopupBeforeFriends>();
}
DESCRIBED_TYPE(InviteFlowWelcomePopupConfig, "Tarrowby.InviteFlowWelcomePopupConfig")
DESCRIBED_TYPE(InviteFlowInfoPopupConfig, "Tarrowby.InviteFlowInfoPopupConfig")
DESCRIBED_TYPE(InviteFlowInviteSentPopupConfig, "Tarrowby.InviteFlowInviteSentPopupConfig")
DESCRIBED_TYPE(InviteFlowInviteReceivedPopupConfig, "Tarrowby.InviteFlowInviteReceivedPopupConfig")
DESCRIBED_TYPE(InviteFlowWelcomePopup, "Tarrowby.InviteFlowWelcomePopup")
DESCRIBED_TYPE(InviteFlowInfoPopup, "Tarrowby.InviteFlowInfoPopup")
DESCRIBED_TYPE(InviteFlowInviteSentPopup, "Tarrowby.InviteFlowInviteSentPopup")
DESCRIBED_TYPE(InviteFlowInviteReceivedPopup, "Tarrowby.InviteFlowInviteReceivedPopup")

}
