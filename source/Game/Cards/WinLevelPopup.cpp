/*
 * Leads the player on from a won level, with an interstitial in between if one can play.
 * Affirmative passes GoOn as the callback of the advert; GoOn then requests the next steps over
 * the event bus and finishes through the base class. isWaitingForAdvert admits one such run at a
 * time, and isAffirmed tells Close whether the player went on or just left. The bottom panel is
 * bound separately and switches between friends and an invitation to connect.
 */
#include "Game/Cards/WinLevelPopup.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/IGameFriends.h"
#include "Game/Adverts/IVideoAdService.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/Store/IOfferViews.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

bool WinLevelPopup::Setup() {
    // Needed for a popup that is set up again: a stale isWaitingForAdvert would make the yes
    // button dead, and a stale isAffirmed would keep Close from reporting the skip.
    isWaitingForAdvert = isAffirmed = false;
    if (const ServiceRef<IVideoAdService> adverts; adverts)
        adverts->LoadInterstitial();
    if (offerContainerComponent)
        offerContainerComponent->Initialize({}, {});
    // Asks the container only after Initialize. Without a container the disclaimer is hidden.
    if (purchaseDisclaimer)
        purchaseDisclaimer->SetActive(offerContainerComponent && offerContainerComponent->IsShowing());
    return true;
}

void WinLevelPopup::Affirmative() {
    // The exchange stands last, so the flag is set only for an open popup. A second tap during the
    // advert finds it set and does nothing.
    if (IsOpen() && !Hiding() && !std::exchange(isWaitingForAdvert, true))
        ShowInterstitial(Delegate(this, &WinLevelPopup::GoOn));
}

// Shows an interstitial, but not right after a video that the player has chosen to watch.
void WinLevelPopup::ShowInterstitial(const Delegate<void(bool wasWatched)> &callback) {
    const ServiceRef<IVideoAdService> adverts;
    if (adverts)
        adverts->SetPlacement(WendalVideoAdsPlacements::PTG, true);
    // Without an advert the callback runs at once, before this method returns, so the popup may
    // already be closing afterwards.
    if (VideoAdPlacementWatchedRegistry::Has(WendalVideoAdsPlacements::WIN) || !adverts || !adverts->CanPlay())
        callback(false);
    else
        adverts->Play(callback);
    // The mark is dropped in either case, so one watched video spares the player one interstitial,
    // not all later ones.
    VideoAdPlacementWatchedRegistry::Unregister(WendalVideoAdsPlacements::WIN);
}

void WinLevelPopup::GoOn(bool) {
    // The popup may have been closed meanwhile.
    if (!std::exchange(isWaitingForAdvert, false) || !IsOpen() || Hiding())
        return;
    if (const auto progression = ServiceRef<User>()->GetComponent<ILevelProgressionManager>()) {
        // With level 10 current and 11 unlocked the airship flow is requested; with 10 and 10 it
        // is not.
        if (ServiceRef<ILevelDataPayload>()->CurrentLevel() < progression->UnlockedLevel())
            Services::Event()->Dispatch<RequestAirShipFlow>();
        if (!progression->IsSideContentActive())
            Services::Event()->Dispatch<RequestPreLevelPopup>();
    }
    // Must be set before the base goes on, or a Close that follows would dispatch SkipAirShipFlow
    // against the requests above.
    isAffirmed = true;
    BasePopup::Affirmative();
}

void WinLevelPopup::Close() {
    // A repeated call must not dispatch the skip or clean up the offers again.
    if (!IsOpen() || Hiding())
        return;
    if (!isAffirmed)
        Services::Event()->Dispatch<SkipAirShipFlow>();
    if (offerContainerComponent)
        offerContainerComponent->Cleanup();
    BasePopup::Close();
}

// Hides the panel once the player is signed in. The scores of his friends are still to come, so the popup after the
// next win shows them.
void WinLevelPopupBottomPanel::OnSignedIn() {
    if (Services::Facebook() && Services::Facebook()->LoggedIn())
        Host()->SetActive(false);
}

void WinLevelPopupBottomPanel::Bind() {
    handlers.Add<AuthLinkResultEvent>(this, &WinLevelPopupBottomPanel::OnSignedIn);
    // This also brings back a panel that OnSignedIn has hidden, provided the age gate allows
    // social networks.
    Host()->SetActive(IAgeGateService::IsGranted(AgePermission::SocialNetworks));
    const bool isLoggedIn = Services::Facebook() && Services::Facebook()->LoggedIn();
    const ServiceRef<IGameFriends> friends;
    // Asks only whether there is an entry for this level; without a friends service it counts as
    // having no scores.
    const bool hasScores =
        friends && friends->ScoresByLevel().contains(ServiceRef<ILevelDataPayload>()->CurrentLevel());
    friendsPanel->SetActive(isLoggedIn);
    friendsText->SetActive(isLoggedIn && !hasScores);
    connectPanel->SetActive(!isLoggedIn);
}

void WinLevelPopup::Describe(TypeDescription<WinLevelPopup> type) {
    type.Base<BasePopup>()
        .Fields<&WinLevelPopup::offerContainerComponent, &WinLevelPopup::purchaseDisclaimer>()
        .Methods<&WinLevelPopup::Share>();
}
void WinLevelPopupBottomPanel::Describe(TypeDescription<WinLevelPopupBottomPanel> type) {
    using Self = WinLevelPopupBottomPanel;
    type.Base<AbstractBindableComponent>().Fields<&Self::friendsText, &Self::friendsPanel, &Self::connectPanel>();
}
DESCRIBED_TYPE(WinLevelPopup, "Tarrowby.WinLevelPopup")
DESCRIBED_TYPE(WinLevelPopupBottomPanel, "Tarrowby.WinLevelPopupBottomPanel")

}
