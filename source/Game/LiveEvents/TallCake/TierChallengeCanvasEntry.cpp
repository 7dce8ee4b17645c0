/*
 * Leads the player into a run, with each way of entering ending in OnOptIn. A video gets there
 * through AfterAd, and a coin purchase through OnSoftPurchaseSuccess once Buy has gone through.
 * While the free entry is still counting down, SecondTicker refreshes the retry buttons until the
 * time is up or the player enters. The state field chooses the animator triggers and keeps a
 * player who is already in from entering again. The entry quest can be missing, so the handlers
 * check Entry() before they use it.
 */
#include "Game/LiveEvents/TallCake/TierChallengeCanvasView.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/LiveEvents/TallCake/TierChallengeQuestModels.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Format.h"

// How the player enters the tier challenge on its screen: for free, for coins, or for watching a video.
namespace Tarrowby {

using namespace Norvex;
using ChallengeState = TierChallengeCanvasView::BakingChallengePopupStateType;

// --- The info popup ---

void TierChallengeCanvasView::OnInfo() {
    // OnInfoClose tests the same state, so that the popup is closed by the trigger that fits the
    // one used here.
    SetAnimatorTriggerAndUpdate(state == ChallengeState::Progress ? "show_info" : "show_ftue_info");
}

void TierChallengeCanvasView::OnInfoClose(bool xClick) {
    if (state == ChallengeState::Progress)
        return SetAnimatorTriggerAndUpdate("hide_info");
    // A missing run is treated like one with attempts behind it: both go to the retry screen. Only
    // a count of 0 goes on to the checks below.
    if (!Run() || Run()->AttemptCount() != 0)
        return SetAnimatorTriggerAndUpdate("show_tryagain");
    if (!xClick)
        return SetAnimatorTriggerAndUpdate("show_ftue");
    // Closing with the X before the first attempt leaves the challenge altogether.
    EnableDisableCharacters(false);
    ExitChallenge();
}

void TierChallengeCanvasView::OnOptInX() {
    if (state == ChallengeState::Progress)
        SetAnimatorTriggerAndUpdate("hide_info");
}

// --- Entering ---

bool TierChallengeCanvasView::IsTooLateToEnter() {
    // A missing entry doesn't count as too late, so callers have to handle it themselves.
    if (!Entry() || Entry()->TimeLeft() > 0)
        return false;
    SetAnimatorTriggerAndUpdate("expired");
    return true;
}

void TierChallengeCanvasView::OnOptIn(bool isFree) {
    if (!Entry())
        return ExitChallenge();
    // Already in a run: the call only closes the info popup and doesn't opt in twice.
    if (state == ChallengeState::Progress)
        return SetAnimatorTriggerAndUpdate("hide_info");
    // Only the free entry is checked here. The video and the purchase check the time before they
    // start, so a player who has watched or paid still gets in if time runs out meanwhile.
    if (isFree && IsTooLateToEnter())
        return;
    Entry()->OptInComplete(isFree);
    MainOptInButton->SetActive(false);
    state = ChallengeState::Progress;
    MainPlayButton->SetActive(true);
    DeactivateRetryButtons();
    StarFiller->SetFillAmount(0);
    // Without this, the next tick would switch the retry buttons back on during the run.
    SecondTicker::Leave({this, &TierChallengeCanvasView::UpdateOptInTimerOnSecond});
    SetAnimatorTriggerAndUpdate("show_main_reset");
}

// --- The buttons ---

// The seconds until the next free entry; 0 if there is no such countdown.
static int64_t SecondsToFreeEntry() {
    const auto wait = ServiceRef<ITimeboxService>()->GetEvent(TierChallengeOptInQuestModel::TIMEBOX);
    // A timebox that is still active past its end gives 0, not a negative number. An end 60
    // seconds ahead gives 60.
    return wait && wait->IsActive() ? std::max<int64_t>(0, wait->EndTime() - DateTimeUtil::GetUnixTime()) : 0;
}

void TierChallengeCanvasView::UpdateRetryButtons() {
    if (!Entry())
        return;
    // Lets the video button be reported once more for this new showing of the buttons.
    adViewSaved = false;
    if (SecondsToFreeEntry() == 0)
        return SetRetryButtons(true);
    SecondTicker::Follow({this, &TierChallengeCanvasView::UpdateOptInTimerOnSecond});
    // Called once directly, so the buttons are right at once and not only after the first tick.
    UpdateOptInTimerOnSecond();
}

void TierChallengeCanvasView::UpdateOptInTimerOnSecond() {
    const int64_t seconds = SecondsToFreeEntry();
    // The formatter takes milliseconds, so 90 seconds are passed as 90000. At 0 the ticker is
    // left, and the call below swaps the paid buttons for the free one.
    if (seconds > 0)
        RetryFreeText->SetText(Services::Translation()->Translate(
            "baking_challenge_wait", TimeFormat::MillisecondsToHumanReadable(seconds * 1000)));
    else
        SecondTicker::Leave({this, &TierChallengeCanvasView::UpdateOptInTimerOnSecond});
    SetRetryButtons(seconds == 0);
}

void TierChallengeCanvasView::SetRetryButtons(bool isFreeOptInOpened) {
    const TierChallengeOptInQuestModel *entry = Entry();
    if (!entry)
        return;
    // The item is prepared only when payment is offered, and OnPurchase does nothing until then.
    // currentItem points into OptInStoreItem, so the cost is written to that item itself and the
    // pointer is valid only as long as it is.
    if (!isFreeOptInOpened && OptInStoreItem) {
        currentItem = &OptInStoreItem->TypedData;
        currentItem->Cost = entry->Cost();
    }
    RetryFreeText->Host()->SetActive(!isFreeOptInOpened);
    RetryCostPerEntryText->SetText(ToText(entry->Cost()));
    RetryBuyButton->SetActive(!isFreeOptInOpened);
    const bool offersVideo = !isFreeOptInOpened && CanPlayVideoAd();
    RetryWatchAdButton->SetActive(offersVideo);
    // The order matters: the flag is set only when the button can really be seen, so a hidden view
    // doesn't use up the report. Later ticks find it set and don't report again.
    if (offersVideo && IsActiveAndEnabled() && !std::exchange(adViewSaved, true))
        ServiceRef<IVideoAdService>()->DispatchAdButtonShowed();
    RetryFreeButton->SetActive(isFreeOptInOpened);
}

void TierChallengeCanvasView::DeactivateRetryButtons() {
    RetryFreeText->Host()->SetActive(false);
    for (const Ref<SceneObject> &button : {RetryBuyButton, RetryWatchAdButton, RetryFreeButton})
        button->SetActive(false);
}

// --- Entering for a video ---

bool TierChallengeCanvasView::CanPlayVideoAd() {
    // Asked once and remembered, because the countdown comes through here every second. A missing
    // service is remembered as false too. AfterAd clears the flag, so the next retry asks again.
    if (!std::exchange(canPlayAdSaved, true)) {
        const ServiceRef<IVideoAdService> adverts;
        if (adverts)
            adverts->SetPlacement(WendalVideoAdsPlacements::RUDO, true);
        canPlayAd = adverts && adverts->CanPlay();
    }
    return canPlayAd;
}

void TierChallengeCanvasView::ShowVideo() {
    if (IsTooLateToEnter())
        return;
    const ServiceRef<IVideoAdService> adverts;
    adverts->SetPlacement(WendalVideoAdsPlacements::RUDO, true);
    adverts->Play(Delegate(this, &TierChallengeCanvasView::AfterAd));
}

void TierChallengeCanvasView::AfterAd(bool result) {
    // After a failed video nothing changes, and the retry buttons stay as they are.
    if (!result)
        return;
    // The challenge may have ended during the video.
    if (Entry())
        ServiceRef<IVideoAdService>()->TakeRewards(WendalVideoAdsPlacements::RUDO);
    // If the entry is gone by now, this leaves the challenge, and no reward has been taken.
    OnOptIn(false);
    canPlayAdSaved = false;
}

// --- Entering for coins ---

void TierChallengeCanvasView::OnPurchase() {
    if (!currentItem || IsTooLateToEnter())
        return;
    const ICurrency &coins = *ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS);
    // Having exactly the cost is enough: at a cost of 100, 100 coins buy the entry and 99 open the
    // store. Buying doesn't enter the run here; that waits for SoftPurchaseSuccess.
    if (coins.Quantity() >= currentItem->Cost) {
        if (Entry())
            Entry()->Buy(currentItem->ProductId);
        return;
    }
    RequestStoreOpen store;
    store.Type = Store::Type::MAIN;
    store.EntryPoint = Store::StoreEntryPoints::COINS;
    // Names the whole cost, not the shortfall: with 60 coins and a cost of 100, the amount is 100.
    store.TargetReward = std::make_shared<RewardModel>(std::string(Store::Currencies::COINS), currentItem->Cost);
    Services::Event()->Dispatch(store);
}

void TierChallengeCanvasView::OnSoftPurchaseSuccess(SoftPurchaseSuccess &event) {
    const auto *purchase = dynamic_cast<const TierChallengePurchaseContext *>(event.Context);
    // The event also reports other purchases, so the context's type and the quest's id must both
    // match. OptedIn() stops a repeated event from entering twice.
    if (purchase && Entry() && !Entry()->OptedIn() && purchase->Id() == Entry()->Id())
        OnOptIn(false);
}

}
