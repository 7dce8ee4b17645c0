/*
 * Turns a tap on the offer into more moves, paid with coins, with a bundle for money or by
 * watching a video. Each way notes its kind in opening.purchaseState and then calls OnTransaction,
 * which picks the matching method; where moves are granted, PlayOn sends the game on and closes
 * the popup. Too few coins lead to the store instead, after which the player is back at the offer.
 * BeginPurchase locks input and EnableInputAfterStoreFlow unlocks it when an attempt ends without
 * moves. Answers arrive as events or callbacks, so the handlers check whether they still apply.
 */
#include "Game/OutOfMoves/DesperateBuyPopupV2.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/AdEvents.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/MoveEvents.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/OutOfMoves/TryAgainAdvert.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/OutOfMovesRecords.h"
#include "Game/Player/User.h"
#include "Game/Store/IOutOfCoinsService.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/IStoreFeatures.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/IPopupService.h"

namespace Tarrowby {

using namespace Norvex;

// Gives access to the player's own stock, so Consume on the result changes the inventory. The key
// must name a currency that exists there.
static ICurrency &PlayersStockOf(std::string_view key) {
    return Require(ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(key), key);
}

static const DesperateBuyStats &OfferStats() { return *ServiceRef<User>()->GetComponent<DesperateBuyStats>(); }

static void AnnounceMovesPurchased(bool fromBundle) {
    DesperateBuyMovesPurchased event;
    event.fromBundle = fromBundle;
    Services::Event()->Dispatch(event);
}

// canInteract stops the popup's own buttons, and the blockades stop input and other popups.
// EnableInputAfterStoreFlow undoes all three.
void DesperateBuyPopupV2::BeginPurchase() {
    opening.canInteract = false;
    Block(BlockadeType::Input);
    Block(BlockadeType::Popups);
}

void DesperateBuyPopupV2::ReleaseBlockades() {
    Unblock(BlockadeType::Input);
    Unblock(BlockadeType::Popups);
}

// The purchase state must be set before this call, as it alone decides what happens. The cost
// matters only for coins, so the other ways pass 0.
void DesperateBuyPopupV2::OnTransaction(int32_t softCurrencyCost) {
    switch (opening.purchaseState) {
    case PurchaseState::None:
        // Nothing was bought. The player may be asked whether he is sure, and the popup becomes
        // usable again.
        if (currentPopupState == PopupState::OutOfMoves || currentPopupState == PopupState::OutOfMoves_FTUE)
            TryAskAreYouSure();
        ReleaseBlockades();
        return CoverForStore(false);
    case PurchaseState::DespBuy:
        return PayWithCoins(softCurrencyCost);
    case PurchaseState::Bundle:
        return TakeBundle();
    case PurchaseState::VideoAd:
        return TakeVideoReward();
    case PurchaseState::Store:
        // The store answers through the callbacks given in DoRequestStoreOpen, so there is nothing
        // to do here.
        return;
    }
}

void DesperateBuyPopupV2::PlayOn() {
    // TakeBundledMoves has this called later, when a blockade ends, and by then the popup may be
    // closed or closing.
    if (!IsOpen() || opening.isClosing)
        return;
    ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::AFFIRMATIVE);
    Close();
}

// --- Moves for coins ---

int32_t DesperateBuyPopupV2::CostForNextTier() const {
    // Free moves come before a sale, and a sale before the normal price. If the tier costs 100 and
    // the threshold is 70, a player who qualifies pays 70. The coins at the start are used, so a
    // change in the balance doesn't alter the price while the offer is open.
    if (FtueFreeMovesAvailable())
        return 0;
    return manager->CanUseAutoSale(opening.coinsAtStart) ? manager->SaleThreshold()
                                                         : Require(manager->CurrentTier(), "tier").Cost;
}

void DesperateBuyPopupV2::OnDesperateBuyButtonClicked() {
    if (!opening.canInteract)
        return;
    // Read once, so that the price checked is also the price paid. With a cost of 90, 90 coins are
    // enough, while 89 lead to the store.
    const int32_t cost = CostForNextTier();
    BeginPurchase();
    if (PlayersStockOf(Store::Currencies::COINS).Quantity() < cost)
        return DoRequestStoreOpen(false);
    opening.purchaseState = PurchaseState::DespBuy;
    OnTransaction(cost);
}

void DesperateBuyPopupV2::PayWithCoins(int32_t cost) {
    manager->SetCanShowSaleFlag(false);
    manager->SetIsInDBPurchaseFlow(true);
    PlayersStockOf(Store::Currencies::COINS).Consume(cost);
    AnnounceMovesPurchased(false);
    // Free moves take the same path with a cost of 0, but don't count as a purchase.
    if (cost > 0)
        OfferStats().SetHasPurchasedDB(true);
    // Calls off the scheduled increment of the ignores, since an offer that was taken hasn't been
    // ignored.
    OfferStats().SetIncrementIgnoresScheduled(false);
    PlayOn();
}

// --- Store ---
//
// Coins that are bought there don't buy the moves by themselves: the player has to tap again.

void DesperateBuyPopupV2::TryForceStore() {
    const ServiceRef<IOutOfCoinsService> outOfCoins;
    int32_t delayMs = 0;
    if (!outOfCoins ||
        !outOfCoins->TryForceSurfaceOutOfCoinsPopupInContext("desperateBuy", opening.canPlayVideoAd, delayMs))
        return;
    // The cover goes up before the wait, so the player can't start something else in the meantime.
    CoverForStore(true);
    forcedStoreRoutine = StartRoutine(ForceStore(float(delayMs) / 1000));
}

Routine DesperateBuyPopupV2::ForceStore(float delay) {
    co_await WaitForSeconds(delay);
    DoRequestStoreOpen(true);
}

void DesperateBuyPopupV2::DoRequestStoreOpen(bool forcedPopup) {
    // A forced store is already covered by now, but one opened from the coin button isn't.
    // Covering twice changes nothing.
    CoverForStore(true);
    DesperateBuyRequestStoreOpen request;
    request.Type = Store::Type::MAIN;
    request.EntryPoint = Store::StoreEntryPoints::DESPERATE_BUY;
    // Names the full price, not the missing part: with 30 coins and a price of 100, the target is
    // 100.
    request.TargetReward = std::make_shared<RewardModel>(std::string(Store::Currencies::COINS), CostForNextTier());
    request.CompleteActions = {Delegate(this, &DesperateBuyPopupV2::OnRequestStoreOpenComplete)};
    request.PurchaseAndRewardsSuccess = Delegate(this, &DesperateBuyPopupV2::OnRequestStorePurchaseAndRewardsSuccess);
    request.ForcedPopup = forcedPopup;
    Services::Event()->Dispatch(request);
}

void DesperateBuyPopupV2::OnRequestStorePurchaseAndRewardsSuccess() {
    HideChildViewBundles();
    EnableInputAfterStoreFlow();
}

void DesperateBuyPopupV2::EnableInputAfterStoreFlow() {
    // The store or the video may answer after closing has begun. The popup must not become usable
    // again then.
    if (opening.isClosing)
        return;
    opening.canInteract = true;
    ReleaseBlockades();
    CoverForStore(false);
    // Comes last because it does nothing unless canInteract is set.
    TakeEarnedMoves();
}

// Both objects change together, so lifting the cover also releases a blocker that
// VideoAdButtonOnClick has set.
void DesperateBuyPopupV2::CoverForStore(bool covers) const {
    raycastOverlay->Host()->SetActive(covers);
    raycastBlocker->SetActive(covers);
}

// --- Bundle for money, whose own button starts the purchase ---

std::shared_ptr<HardStoreItem> DesperateBuyPopupV2::FindBundleItem(const std::string &productId) {
    std::shared_ptr<HardStoreItem> item;
    return ServiceRef<IStoreItemProvider>()->TryGetItem(productId, item) ? item : nullptr;
}

void DesperateBuyPopupV2::HideChildViewBundles() const {
    childView->HideBundle();
    purchaseDisclaimer->SetActive(false);
}

void DesperateBuyPopupV2::OnBundleClicked() {
    const IDesperateBuyBundle *bundle = childView->Bundle();
    if (!opening.canInteract || !bundle)
        return;
    // Both ids are copied because Bundle() returns null once the bundle is hidden, while
    // TakeBundledMoves and GiveUpBundle still need them.
    opening.bundleProductId = bundle->ProductId();
    opening.bundleLayoutId = bundle->LayoutId();
    ListenToBundlePurchase(true);
    BeginPurchase();
}

void DesperateBuyPopupV2::ListenToBundlePurchase(bool listens) {
    using Self = DesperateBuyPopupV2;
    manager->SetAwaitsBundle(listens && manager->MovesInBundleIntegrationActive());
    // Removing comes first in either case, so listening twice doesn't register a handler twice.
    // This also drops the handler that OnBundleBought adds for the reward popup.
    bundleHandlers.Remove();
    if (!listens)
        return;
    bundleHandlers.Add<PurchaseSuccessEvent>(this, &Self::OnBundleBought);
    bundleHandlers.Add<PurchasePendingEvent>(this, &Self::OnBundlePending);
    bundleHandlers.Add<PurchaseFailureEvent>(this, &Self::OnBundleFailed);
    bundleHandlers.Add<HardPurchaseFailure>(this, &Self::OnBundleRefused);
    bundleHandlers.Add<UninitializedStorePurchaseEvent>(this, &Self::OnStoreMissing);
}

void DesperateBuyPopupV2::OnBundleBought(PurchaseSuccessEvent &event) {
    // The event is sent for other products too. Those are skipped and the wait goes on.
    if (!event.storeItem || event.storeItem->ProductId != opening.bundleProductId)
        return;
    // From here on the popup waits for the rewards to be shown, not for the payment. The old
    // handlers must go before the new one is added, as this call removes them all. The state set
    // here is what OnTransaction later acts on.
    ListenToBundlePurchase(false);
    opening.purchaseState = PurchaseState::Bundle;
    bundleHandlers.Add<UnifiedRewardPopupCompleteEvent>(this, &DesperateBuyPopupV2::OnBundleRewardsShown);
}

// A pending payment is treated like a failed one: the offer becomes usable again and doesn't wait
// for the outcome.
void DesperateBuyPopupV2::OnBundlePending(PurchasePendingEvent &event) { GiveUpBundle(event.productSku); }
void DesperateBuyPopupV2::OnBundleFailed(PurchaseFailureEvent &event) { GiveUpBundle(event.productSku); }

// With no context the sku is empty, which GiveUpBundle takes to mean the bundle. OnStoreMissing
// relies on the same rule.
void DesperateBuyPopupV2::OnBundleRefused(HardPurchaseFailure &event) {
    GiveUpBundle(event.Context ? event.Context->ProductId() : "");
}
void DesperateBuyPopupV2::OnStoreMissing(UninitializedStorePurchaseEvent &) { GiveUpBundle({}); }

// Ends the wait for the bundle's purchase if the failed product is the bundle. An empty sku may stand for any product.
void DesperateBuyPopupV2::GiveUpBundle(const std::string &sku) {
    // The sku may be the product's id or its storekitSku, so both are compared. If the bundle is
    // "b1" with the storekitSku "s1", either of them ends the wait and "c2" doesn't. If the item
    // isn't found there is nothing to compare with, and any failure ends it.
    const auto item = FindBundleItem(opening.bundleProductId);
    if (!sku.empty() && sku != opening.bundleProductId && item && sku != item->storekitSku)
        return;
    ListenToBundlePurchase(false);
    EnableInputAfterStoreFlow();
}

void DesperateBuyPopupV2::OnBundleRewardsShown() {
    ListenToBundlePurchase(false);
    OnTransaction(0);
}

// Hides the bundle but keeps the offer open: the bundle's moves came too late and were replaced by other rewards, so
// the player still needs moves.
void DesperateBuyPopupV2::OnBundlePaidLate(UnawaitedItemGranted &event) {
    const IDesperateBuyBundle *bundle = childView->Bundle();
    if (bundle && event.Item->ProductId == bundle->ProductId())
        HideChildViewBundles();
}

void DesperateBuyPopupV2::TakeBundle() {
    manager->SetCanShowSaleFlag(false);
    HideChildViewBundles();
    // Holds for a bundle that brings no moves to use now: the offer stays open. TakeBundledMoves
    // locks it again if there are moves.
    opening.canInteract = true;
    if (manager->MovesInBundleIntegrationActive())
        TakeBundledMoves();
}

void DesperateBuyPopupV2::TakeBundledMoves() {
    const ServiceRef<IOffersManager> offers;
    // The cast also gives null for an offer of another type. The cooldown is reset only if the
    // offer recognises the layout that was tapped.
    const auto offer = offers ? dynamic_cast<IDesperateBuyOffer *>(offers->TryGetOffer(OfferType::DESP_BUY)) : nullptr;
    if (offer && offer->IsDesperateBuyOffer(opening.bundleLayoutId))
        offers->ResetOfferPurchaseCooldownFromRequirements(OfferType::DESP_BUY,
                                                           OfferConstants::LegacyOffers::DESPERATE_BUY_OFFER_REQS);
    int32_t moves = 0;
    const auto item = FindBundleItem(opening.bundleProductId);
    // Adds up all rewards with this key: 5 and 3 give 8. An unknown item counts as having none,
    // and then the method ends without closing the popup.
    for (const RewardModel &reward : item ? item->Rewards : RewardModels())
        moves += reward.Key == DesperateBuyBoosterHelper::PLUS_X_MOVES ? reward.Quantity : 0;
    if (moves < 1)
        return;

    // The bundle has granted the moves as a booster. It is taken away again, because the moves are used at once.
    PlayersStockOf(DesperateBuyBoosterHelper::PLUS_X_MOVES).Consume(moves);
    // Stored before the event is sent, so a listener that asks the manager finds the new number.
    manager->SetBundledMovesPurchased(moves);
    AnnounceMovesPurchased(true);
    if (!manager->BundleIncrementsIgnores())
        OfferStats().SetIncrementIgnoresScheduled(false);
    // The game goes on only when the store's input blockade has ended. Until then the popup stays
    // open, so its buttons are locked against a second purchase.
    opening.canInteract = false;
    raycastBlocker->SetActive(true);
    Services::Blockade()->WhenNotBlocked(int(GameSpecificBlockadeType::StoreProductInput),
                                         Delegate(this, &DesperateBuyPopupV2::PlayOn));
}

// --- Moves for a video ---

bool DesperateBuyPopupV2::CanUseVideo() const { return !AdBlockedByFtue() && TryAgainAdvert::HasNoMovesLeft(); }

void DesperateBuyPopupV2::VideoAdButtonOnClick() {
    if (!opening.canPlayVideoAd || opening.isClosing)
        return;
    // Taps are locked out until OnAfterVideo, so that a second one can't start another video.
    opening.canInteract = false;
    childView->SetAdButtonsInteractable(false);
    raycastBlocker->SetActive(true);
    const ServiceRef<IVideoAdService> ads;
    // Has to come before Play, which isn't told the placement itself.
    ads->SetPlacement(WendalVideoAdsPlacements::OOM, false);
    ads->Play(Delegate(this, &DesperateBuyPopupV2::OnAfterVideo));
}

void DesperateBuyPopupV2::OnAfterVideo(bool success) {
    // The popup may have been closed while the video was playing.
    if (!IsShowing() || opening.isClosing)
        return;
    opening.rewardedVideoWatched = true;
    // A failed video uses up the chance as well. TakeEarnedMoves can set the flag again.
    opening.canPlayVideoAd = false;
    if (const auto handler =
            ServiceRef<IVideoAdService>()->GetHandler<IOOMPlacementHandler>(WendalVideoAdsPlacements::OOM))
        handler->SetVideoAdForAttemptSeen(true);
    childView->OnAfterVideo(success);
    if (!success)
        return EnableInputAfterStoreFlow();
    opening.purchaseState = PurchaseState::VideoAd;
    OnTransaction(0);
}

// Takes the moves of a video whose reward came late, even if it was watched before the popup was last opened.
void DesperateBuyPopupV2::TakeEarnedMoves() {
    const IPlacementHandler *handler = ServiceRef<IVideoAdService>()->GetHandler(WendalVideoAdsPlacements::OOM);
    // Acts only if no purchase is under way, this popup is on top, the player still has no moves
    // and a reward is waiting.
    if (!opening.canInteract || Services::Popup()->CurrentPopup() != this || !CanUseVideo() || !handler ||
        handler->EarnedRewards().empty())
        return;
    // If the player has already watched a video in this popup, this acts as if he tapped the video button again. No
    // second video plays, because the earned moves are still waiting.
    const ServiceRef<IVideoAdService> ads;
    ads->SetPlacement(WendalVideoAdsPlacements::OOM, false);
    // exchange returns the old value and marks a video as watched. The first time it gives false
    // and the reward is taken directly; after that the button's path is used, provided an ad can
    // play.
    opening.canPlayVideoAd = std::exchange(opening.rewardedVideoWatched, true) && ads->CanPlay();
    if (opening.canPlayVideoAd)
        VideoAdButtonOnClick();
    else
        TakeVideoReward();
}

void DesperateBuyPopupV2::TakeVideoReward() {
    manager->SetCanShowSaleFlag(false);
    DesperateBuyAdWatched event;
    // If the ad button isn't optional, the view shows it alone, without a button for coins.
    event.fromSoloButton = !manager->AdButtonOptional();
    Services::Event()->Dispatch(event);
    if (manager->AdButtonOptional() && !manager->OptionalAdIncrementsIgnores())
        OfferStats().SetIncrementIgnoresScheduled(false);
    // Hides the popup quickly, because it must be gone when the player comes back from the video.
    hideTriggerHash = QUICK_HIDE_TRIGGER;
    PlayOn();
    // Advancing by no time lets the animator act on the new trigger now, not in the next frame.
    PopupAnimator().Advance(0);
}

}
