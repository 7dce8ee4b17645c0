/*
 * Ties the season pass popup to its BattlePassMainQuestModel and leaves the display of the tracks
 * to the BattlePassUIControllers. Setup finds the model, hands it to the controllers and
 * subscribes to the one-second tick and to the purchase signal; OnHideComplete ends both
 * subscriptions. In between, ticks refresh the controllers and the timer, and the info and unlock
 * displays run as animator triggers on this same popup, while the purchase offer opens as a popup
 * of its own. A claimed airship arrives through the model's LastRewardAirshipId, which is used up
 * when a PopupClosedEvent comes in.
 */
#include "Game/LiveEvents/IslandPass/BattlePassPopup.h"

#include "Game/Airships/IAirshipService.h"
#include "Game/Events/ClickEvents.h"
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/LiveEvents/IslandPass/BattlePassUIController.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- Opening and closing ---

bool BattlePassPopup::Setup() {
    if (!AutoRotatingPopup::Setup())
        return false;
    // Null if the popup was opened for another kind of model. Setup then fails before it
    // subscribes to anything, and the methods below that use the model check it for null.
    battlePassModel = dynamic_cast<BattlePassMainQuestModel *>(Model());
    if (!battlePassModel)
        return false;
    for (const Ref<BattlePassUIController> &controller : uiControllers)
        controller->Setup(*battlePassModel);
    SecondTicker::Follow({this, &BattlePassPopup::OnSecond});
    // Fills in the timer at once rather than a second later. The controllers must have their model
    // by now, since this call reaches them too.
    OnSecond();

    // Must be chosen before MarkFTUEShown below, or the very first opening would get the regular
    // animation instead of the guide.
    showTriggerHash = battlePassModel->FTUEShown() ? aniShow : aniShowFtue;
    if (!battlePassModel->FTUEShown()) {
        battlePassModel->MarkFTUEShown();
        TrackSubview(PASTRY_PASS_FTUE_ID);
    }
    // With only one track, free or paid, the text about unlocking stays hidden.
    ToggleUnlockPremiumTextOnInfo(battlePassModel->TrackType() == BattlePassMainQuestModel::Both);
    AddOnce(battlePassModel->onPurchaseComplete, {this, &BattlePassPopup::OnPurchaseComplete});
    if (CanvasGroup *group = GetComponent<CanvasGroup>()) {
        group->SetBlocksRaycasts(true);
        group->SetInteractable(true);
    }
    return true;
}

// Scrolls to the current tier only now, since the list has no size before.
void BattlePassPopup::ShowView() {
    AutoRotatingPopup::ShowView();
    for (const Ref<BattlePassUIController> &controller : uiControllers)
        controller->ShowPresentTier();
}

void BattlePassPopup::Close() {
    if (battlePassModel)
        battlePassModel->DoRefreshBadge();
    // Stops taps while the popup is on its way out. Setup turns input on again for the next
    // opening.
    if (CanvasGroup *group = GetComponent<CanvasGroup>()) {
        group->SetBlocksRaycasts(false);
        group->SetInteractable(false);
    }
    AutoRotatingPopup::Close();
}
void BattlePassPopup::OnHideComplete() {
    SecondTicker::Leave({this, &BattlePassPopup::OnSecond});
    if (battlePassModel)
        battlePassModel->onPurchaseComplete.Remove({this, &BattlePassPopup::OnPurchaseComplete});
    // Comes last, since the popup may open again within this call.
    AutoRotatingPopup::OnHideComplete();
}

void BattlePassPopup::OnPopupClosedEvent(PopupClosedEvent &event) {
    AutoRotatingPopup::OnPopupClosedEvent(event);
    if (!battlePassModel || battlePassModel->LastRewardAirshipId.empty())
        return;
    // Cleared in any case, or the airship would be shown again with the next reward.
    const std::string airship = std::exchange(battlePassModel->LastRewardAirshipId, {});
    // Without the service no ship is swapped, but the controllers are still told that the claim is
    // over.
    if (const ServiceRef<IAirshipService> airships; airships)
        airships->SwapShip(airship);
    for (const Ref<BattlePassUIController> &controller : uiControllers)
        controller->OnClaimAnimationComplete();
}

// --- Display ---

void BattlePassPopup::OnSecond() {
    if (!battlePassModel)
        return;
    for (const Ref<BattlePassUIController> &controller : uiControllers)
        controller->OnSecond();
    if (infoTimerText)
        infoTimerText->SetText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(battlePassModel->TimeLeft()));
}

void BattlePassPopup::Trigger(NameHash trigger) const {
    if (Animator *animator = GetComponent<Animator>())
        animator->SetTrigger(trigger);
}
void BattlePassPopup::ShowInfo() {
    Trigger(aniShowInfo);
    TrackSubview(PASTRY_PASS_INFO_ID);
}
void BattlePassPopup::HideInfo() { Trigger(aniExitSubview); }
void BattlePassPopup::ToggleUnlockPremiumTextOnInfo(bool on) const { unlockPremiumTextContainer->SetActive(on); }

void BattlePassPopup::ShowPremiumInfo() const {
    const auto config = std::make_shared<BattlePassPremiumPurchasePopupConfig>();
    config->ID = EventId();
    config->AnalyticsSource = "activation_click";
    Services::Popup()->DisplayImmediate(config);
}
// A failed purchase triggers nothing, so the popup stays as it was.
void BattlePassPopup::OnPurchaseComplete(bool success) {
    if (success)
        Trigger(aniShowPremiumUnlock);
}

// --- For analytics ---

void BattlePassPopup::TrackSubview(std::string_view id) const {
    PopupSubViewDisplayedEvent event;
    event.itemID = id;
    Services::Event()->Dispatch(event);
}
// Ignores its argument. The suffix tells popups with different track types apart; without a model,
// the plain name is used.
std::string BattlePassPopup::GetPopupCd(std::string_view) const {
    return battlePassModel ? "PastryPass_Main_" + battlePassModel->AnalyticsTrackType() : "PastryPass_Main";
}

void BattlePassPopup::Describe(TypeDescription<BattlePassPopup> type) {
    using Self = BattlePassPopup;
    type.Base<AutoRotatingPopup>()
        .Fields<&Self::uiControllers, &Self::infoTimerText, &Self::unlockPremiumTextContainer>()
        .Methods<&Self::ShowInfo, &Self::HideInfo, &Self::ShowPremiumInfo, &Self::ToggleUnlockPremiumTextOnInfo>();
}
DESCRIBED_TYPE(BattlePassPopup, "Tarrowby.BattlePassPopup")

}
