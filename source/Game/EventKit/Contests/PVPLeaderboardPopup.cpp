/*
 * Runs the ranking popup from opening to closing, and gives rotating competition popups their
 * common base. Once the popup has moved in, touches are blocked while the sequence plays, and its
 * end gives them back and offers the rewards. A standing that arrives meanwhile is held in
 * hasNewStanding until isAtRest is set, so that the rows don't change under a running animation.
 * Closing then simply ends the popup, asks the servers for the result first, or opens the end
 * popup and waits for another popup to close.
 */
#include "Game/EventKit/Contests/PVPLeaderboardPopup.h"

#include "Game/EventKit/Contests/PVPLeaderboardStateBinder.h"
#include "Game/Flow/IGameController.h"

#include "Engine/LiveEvents/Pvp/IPVPController.h"
#include "Engine/LiveEvents/Pvp/PVPEvents.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/LeadsOn.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Tarrowby {

using namespace Norvex;

// --- The ranking ---

void PVPLeaderboardPopup::PreComponentSetup() {
    closeWithEndEventPopup = isAtRest = hasNewStanding = false;
    // Removed before it is added, so that a second setup doesn't subscribe the popup twice.
    groupHandlers.Remove();
    groupHandlers.Add<PVPControllerGetGroupComplete>(this, &PVPLeaderboardPopup::OnGroupComplete);
    // ShowNewStanding makes these first two calls in the reverse order: here the rows still have
    // to start from the old standing, there they go straight to the current one.
    PvpModel()->GenerateLeaderboardList();
    PvpModel()->RefreshLastLocalPlayerProgress();
    PvpModel()->UpdateCurrentOffer();
}

void PVPLeaderboardPopup::SetTakesTouches(bool takes) {
    if (touchGroup)
        touchGroup->SetBlocksRaycasts(takes);
}

void PVPLeaderboardPopup::OnShowComplete() {
    // Blocked before Play, so that touches end up enabled even if the sequence completes at once.
    SetTakesTouches(false);
    sequence.Play(*Driver(), Delegate(this, &PVPLeaderboardPopup::OnSequenceComplete));
    PVPPopup::OnShowComplete();
}

void PVPLeaderboardPopup::OnGroupComplete(PVPControllerGetGroupComplete &event) {
    // An event for another competition changes nothing, and it can't clear a standing that is
    // still waiting to be shown.
    hasNewStanding = hasNewStanding || (PvpModel() && event.EventId == PvpModel()->Id());
    if (isAtRest)
        ShowNewStanding();
}

void PVPLeaderboardPopup::ShowNewStanding() {
    // The exchange clears the flag first, so one standing renews the rows once, however many
    // events announced it.
    if (!std::exchange(hasNewStanding, false) || !PvpModel())
        return;
    PvpModel()->RefreshLastLocalPlayerProgress();
    PvpModel()->GenerateLeaderboardList();
    for (PVPLeaderboardStateBinder *ranking : GetComponentsInChildren<PVPLeaderboardStateBinder>(true))
        ranking->Renew();
}

void PVPLeaderboardPopup::OnSequenceComplete() {
    SetTakesTouches(true);
    // Set before ShowNewStanding, which catches up on a standing that came during the sequence.
    // From here on, OnGroupComplete shows new ones itself.
    isAtRest = true;
    ShowNewStanding();
    const ServiceRef<IRewardFlowManager> rewardFlowManager;
    if (!useRewardPopup || !rewardFlowManager || !PvpModel())
        return;
    IRewardFlowManager::Sources sources;
    PvpModel()->AddCustomRewardSourcesInLeaderboard(sources);
    if (!rewardFlowManager->HasRewards(sources))
        return;
    RewardShowOptions options;
    if (rewardPopupOverrideConfig)
        options.configOverride =
            std::dynamic_pointer_cast<UnifiedRewardPopupConfig>(CopyOf(*rewardPopupOverrideConfig)->Config());
    rewardFlowManager->ShowPopup(sources, options);
}

bool PVPLeaderboardPopup::Open(const PopupTemplate &popup) {
    // False without a template or a model, and otherwise what the popup service answers. Close
    // relies on this to tell whether it must wait for the end popup.
    return popup && PvpModel() && Services::Popup()->DisplayImmediate(popup->InstanceFor(PvpModel()->Id()));
}
void PVPLeaderboardPopup::ShowInfoPopup() { Open(infoPopupConfig); }

// --- The competition's end ---

bool PVPLeaderboardPopup::MustShowEnd() const {
    const ServiceRef<IGameController> flow;
    const auto isEndShown = [&] {
        return LeadsOn(flow->StateAnimator(), GameControllerState::PVP_EVENT_END_COMPLETE).value_or(false);
    };
    // An inactive competition is enough by itself. The flow is asked only while the competition is
    // active, and without a flow or a clear answer the end isn't shown.
    return PvpModel() && (!PvpModel()->IsActive() || (flow && isEndShown()));
}

// Asks the servers for the competition's result, if that isn't known yet. Returns whether it has asked. When the answer
// is there, the map shows the place and the prize.
static bool AskForResult(const BasicPVPModel &competition) {
    const ServiceRef<IConnectionService> connection;
    // A competition that ends with time left has reached its goal, and the player's place doesn't matter.
    if (competition.TimeLeft() > 0 || competition.HasFinalStanding() || !competition.PvpEvent() ||
        competition.PvpEvent()->IsStandardized() || !connection || !connection->Connected())
        return false;
    ServiceRef<IPVPController>()->ForceCheck();
    return true;
}

void PVPLeaderboardPopup::Close() {
    // Closing is ignored until the sequence is over, whether or not a touchGroup is there to block
    // touches.
    if (sequence.IsPlaying())
        return;
    // The order matters: the model is dereferenced only after MustShowEnd has returned true, so an
    // override must also return false without a model. If the servers have just been asked,
    // AskForResult returns true, no end popup opens, and this popup closes at once.
    closeWithEndEventPopup = MustShowEnd() && !AskForResult(*PvpModel()) && Open(endEventPopupConfig);
    if (!closeWithEndEventPopup)
        return PVPPopup::Close();
    // The end counts as shown only if the final place is known. Otherwise the player must still be told of it later.
    auto *observer = PvpModel()->GetComponent<IPvpEndObserver>();
    if (observer && PvpModel()->HasFinalStanding())
        observer->OnEndShown();
}

void PVPLeaderboardPopup::OnPopupClosedEvent(PopupClosedEvent &event) {
    PVPPopup::OnPopupClosedEvent(event);
    // This popup stays open beneath the end popup until another popup closes. The base class's
    // Close is called because the own one would open the end popup again.
    if (event.Popup != this && std::exchange(closeWithEndEventPopup, false))
        PVPPopup::Close();
}

void PVPLeaderboardPopup::OnHideComplete() {
    // Stopped and unsubscribed before the base class finishes hiding, so that no late event renews
    // rows in a hidden popup.
    sequence.Stop();
    groupHandlers.Remove();
    PVPPopup::OnHideComplete();
}

// --- Portrait and landscape popups ---

void PVPRotatingPopup::Initialize() {
    // Derived classes prepare the model in the first hook and use the finished components in the
    // second. Both hooks run even without a driver.
    PreComponentSetup();
    if (pvpComponentDriver)
        pvpComponentDriver->SetupComponents(Model());
    PostComponentSetup();
}

void PVPRotatingPopup::OnShowComplete() {
    BaseAutoRotatingEventPopup<PVPPopupConfig>::OnShowComplete();
    if (pvpComponentDriver)
        pvpComponentDriver->OnShowCompleteFromPopup();
}

void PVPRotatingPopup::OnHideComplete() {
    // The reverse of showing: the components hear of the hiding before the base class does its
    // part.
    if (pvpComponentDriver)
        pvpComponentDriver->OnHideCompleteFromPopup();
    BaseAutoRotatingEventPopup<PVPPopupConfig>::OnHideComplete();
}

void PVPLeaderboardPopup::Describe(TypeDescription<PVPLeaderboardPopup> type) {
    using Self = PVPLeaderboardPopup;
    type.Base<PVPPopup>()
        .Fields<&Self::infoPopupConfig, &Self::endEventPopupConfig, &Self::touchGroup, &Self::useRewardPopup,
                &Self::rewardPopupOverrideConfig>()
        .Methods<&Self::ShowInfoPopup>();
}
void StandardizedPvpPopup::Describe(TypeDescription<StandardizedPvpPopup> type) { type.Base<PVPPopup>(); }
void PVPRotatingPopup::Describe(TypeDescription<PVPRotatingPopup> type) {
    type.Base<BaseAutoRotatingEventPopup<PVPPopupConfig>>().Fields<&PVPRotatingPopup::pvpComponentDriver>();
}
DESCRIBED_TYPE(PVPLeaderboardPopup, "Tarrowby.PVPLeaderboardPopup")
DESCRIBED_TYPE(StandardizedPvpPopup, "Tarrowby.StandardizedPvpPopup")
DESCRIBED_TYPE(PVPRotatingPopup, "Tarrowby.PVPRotatingPopup")

}
