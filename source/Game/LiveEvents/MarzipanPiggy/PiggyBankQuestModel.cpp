/*
 * Runs one bank from its offer to its payment. Refresh makes or restores the offer, finds its
 * store item and sends tracking that is due; won levels add coins; Purchase starts a payment, and
 * OnBought completes the quest when it arrives. Amounts, prices and the pending mark are kept in
 * the quest's state through SetStateData, while the store item, the offer flag and the previous
 * coin counts are plain members that Initialize sets up again. Activate must reset before it asks
 * for an offer, since an offer already held blocks a new one.
 */
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankQuestModel.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/Events/CatalogueEvents.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankPurchaseContext.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/PurchaseMathUtil.h"
#include "Game/Player/Tutorials.h"
#include "Game/Player/User.h"
#include "Game/Store/IPurchaseService.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/TimeLeft.h"
#include "GameServices/Client.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using namespace Norvex;
using Kelvane::StorekitSdk::StorekitFailureReason;

// The name under which Tutorials records the introduction. With another name, players who have
// seen it would count as new.
static constexpr const char *FTUE = "piggyBankFtue";

static TypedLogger &BankLogger() { return Services::GetLogger<PiggyBankQuestModel>(); }
static int64_t NowInMilliseconds() { return DateTimeUtil::GetUnixTimeInMilliseconds(); }
// Purchase notes this as the buyer, and Initialize compares it, so that a wait for payment does
// not pass to another player. Without a client it is empty, and two empty values count as equal.
static std::optional<std::string> PlayerNow() {
    const auto client = Services::Client();
    return client ? client->SocialId() : std::nullopt;
}

// --- Lifecycle ---

void PiggyBankQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                     QuestModelManager &questModelManager) {
    BaseTBQuestModel::Initialize(id, questManager, questModelManager);
    // The offer flag has to be false before Refresh below, or no offer would be generated for the
    // newly loaded state.
    hasGeneratedValidCoinOffer = badgeSliderShown = mayLevelAddCoins = false;
    // Notes the pending purchase again, since the player's state may have been replaced by that of another device.
    awaitsPurchase = awaitsPurchase && buyer == PlayerNow();
    if (awaitsPurchase && !IsPurchasePending())
        SetStateData("purchasePending", true);
    if (State() == QuestModelState::Locked)
        ResetQuestData();
    Refresh();
    // Coins that were in the bank at loading are not news, so nothing is animated for them.
    previousCoins = badgePreviousCoins = CurrentCoins();
}

void PiggyBankQuestModel::Activate() {
    BaseTBQuestModel::Activate();
    ResetQuestData();
    TryGenerateCoinOfferData();
}

bool PiggyBankQuestModel::IsActive() const {
    // Besides the base's conditions, the bank needs an offer and time left. One that missed its
    // minimum counts as inactive even before its time runs out.
    return BaseTBQuestModel::IsActive() && hasGeneratedValidCoinOffer && !HasFailed() && TimeLeft() > 0;
}

void PiggyBankQuestModel::AddEventListeners() {
    using Self = PiggyBankQuestModel;
    BaseTBQuestModel::AddEventListeners();
    questManager().OnQuestStateChanged.Add(Delegate(this, &Self::OnStateChanged));
    handlers.Add<QuestStateReset>(this, &Self::OnQuestReset);
    handlers.Add<StoreItemsLoaded>(this, &Self::Refresh);
    handlers.Add<StoreConfigInitializedFromStore>(this, &Self::Refresh);
    handlers.Add<LevelLoadedPreAttemptIncrement>(this, &Self::OnLevelLoaded);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &Self::OnLevelPreWin);
    handlers.Add<MatchGame::LevelLoseEvent>(this, &Self::OnLevelEnded);
    handlers.Add<MatchGame::LevelQuitEvent>(this, &Self::OnLevelEnded);
    // Always listens for payments, since they may come late, even after a restart.
    handlers.Add<PurchaseSuccessEvent>(this, &Self::OnPurchaseSuccess);
    handlers.Add<PurchaseFailureEvent>(this, &Self::OnPurchaseFailure);
    handlers.Add<UnawaitedItemGranted>(this, &Self::OnUnawaitedItemGranted);
}

void PiggyBankQuestModel::RemoveEventListeners() {
    BaseTBQuestModel::RemoveEventListeners();
    // This event belongs to the quest manager and is not among the handlers, so it is removed by
    // hand, with a delegate equal to the one that was added.
    questManager().OnQuestStateChanged.Remove(Delegate(this, &PiggyBankQuestModel::OnStateChanged));
}

void PiggyBankQuestModel::ResetQuestData() {
    previousCoins = badgePreviousCoins = 0;
    badgeSliderShown = hasGeneratedValidCoinOffer = awaitsPurchase = false;
    hardItem = nullptr;
    // A win stores at least 0 in "coinsFromLastWin", so -1 can only mean that there has been none
    // yet. Clearing "useSavedInputs" makes the next offer start from the player's history. The
    // coin limits are missing here because SaveOfferData overwrites them.
    const std::pair<std::string_view, Value> beginning[] = {
        {"currentCoins", 0},
        {"coinsFromLastWin", -1},
        {"hasSeenBadge", false},
        {"lastChancePopupCount", 0},
        {"lastChanceTracked", false},
        {"lastChancePopupLastShownTs", int64_t(0)},
        {"expirationTracked", false},
        {"purchasePending", false},
        {"sku", ""},
        {"price", 0.0f},
        {"avgPurchasePrice", 0.0f},
        {"currentValueMultiplier", 0.0f},
        {"daysSincePurchase", 0},
        {"useSavedInputs", false},
    };
    for (const auto &[name, value] : beginning)
        SetStateData(name, value);
    user->ApplyChanges();
}

void PiggyBankQuestModel::OnQuestReset(QuestStateReset &event) {
    if (event.Key == Id())
        ResetQuestData();
}

// --- The offer ---

// Called at the start, again when the store's catalogue is loaded, and again when its prices are known.
void PiggyBankQuestModel::Refresh() {
    // The offer goes first, since the store item is looked up by the SKU that it sets.
    TryGenerateCoinOfferData();
    TryUpdateHardItem();
    TryTrackLastChance();
    TryTrackExpiration();
}

void PiggyBankQuestModel::TryGenerateCoinOfferData() {
    // If the generator is absent or returns nothing, the flag stays false, and the next Refresh
    // tries again.
    if (State() == QuestModelState::Locked || hasGeneratedValidCoinOffer || !Generator())
        return;
    // An offer that was made before is computed again from its stored inputs, so purchases made
    // since then do not change a running bank. It is also not tracked a second time as a new
    // offer.
    if (UseSavedInputs())
        SaveOfferData(Generator()->GenerateOffer(AveragePurchasePrice(), DaysSincePurchase()));
    else
        GenerateFromHistory();
}

void PiggyBankQuestModel::GenerateFromHistory() {
    SaveOfferData(Generator()->GenerateOffer());
    if (hasGeneratedValidCoinOffer && Tracking())
        Tracking()->TrackOfferGenerated(*this);
}

void PiggyBankQuestModel::SaveOfferData(const std::optional<PiggyBankOfferGenerator::Offer> &offer) {
    // An earlier offer and its flag stay as they were.
    if (!offer)
        return;
    SetStateData("sku", offer->SKU);
    SetStateData("maxCoins", offer->MaxCoins);
    SetStateData("minCoins", offer->MinCoins);
    SetStateData("startCoins", offer->StartCoins);
    SetStateData("coinsPerWinBase", offer->CoinsPerWinBase);
    // Keeps coins already won, but not beyond the new maximum. If the offer starts at 200 with a
    // maximum of 1000, a bank of 0 becomes 200, one of 350 stays at 350, and one of 1200 is cut to
    // 1000.
    SetCurrentCoins(std::min(std::max(offer->CurrentCoins, CurrentCoins()), offer->MaxCoins));
    SetStateData("fullValueMultiplier", offer->FullValueMultiplier);
    SetStateData("thresholdValueMultiplier", offer->ThresholdValueMultiplier);
    SetStateData("avgPurchasePrice", offer->AveragePurchasePrice);
    SetStateData("daysSincePurchase", offer->DaysSincePurchase);
    SetStateData("useSavedInputs", true);
    // The starting coins are a gift of the offer, not a gain, so the badge must not fly them in.
    previousCoins = badgePreviousCoins = CurrentCoins();
    hasGeneratedValidCoinOffer = true;
    user->ApplyChanges();
    // The SKU may have changed. This also recomputes the value multiplier, which SetCurrentCoins
    // above may have based on the former item.
    TryUpdateHardItem();
    Services::Event()->Dispatch<CheckMapBadges>();
}

void PiggyBankQuestModel::TryUpdateHardItem() {
    // Cleared first, so that the item of a former SKU is not sold if the lookup below cannot be
    // made. The stored price and multiplier keep their last values in that case.
    hardItem = nullptr;
    const ServiceRef<IStoreItemProvider> catalogue;
    if (Sku().empty() || !catalogue || !catalogue->TryGetItem(Sku(), hardItem))
        return;
    SetStateData("price", hardItem->Price());
    SetStateData("currentValueMultiplier", CurrentValueMultiplier());
}

// --- Coins ---

void PiggyBankQuestModel::SetCurrentCoins(int32_t coins) {
    SetStateData("currentCoins", coins);
    // Without an item there is no price to compare with, so the stored multiplier is left alone.
    if (hardItem)
        SetStateData("currentValueMultiplier", CurrentValueMultiplier());
}

int32_t PiggyBankQuestModel::CoinsForCurrentLevel() const {
    const bool isFirstAttempt = levelProgressionManager->Levels()[levelDataPayload->CurrentLevel()].Attempts() == 1;
    const int32_t coins = CoinsPerWinBase() * (isFirstAttempt ? FirstAttemptMultiplier() : 1);
    // Cuts the win to the room left. With a base of 20 and a multiplier of 2, a first attempt is
    // worth 40, but a bank with 990 of 1000 coins takes only 10. A full bank takes 0, and the
    // lower bound keeps an overfull one from losing coins.
    return std::max(0, std::min(MaxCoins() - CurrentCoins(), coins));
}

bool PiggyBankQuestModel::MayNextLevelAddCoins() const {
    // New coins are only on offer until the last chance starts. After that the bank can be bought
    // but is no longer filled by further levels.
    return IsActive() && BaseTBQuestModel::CanMakeProgressOnLevelWin() && TimeUntilLastChance() > 0 &&
           !HasMetMaxCoins();
}

void PiggyBankQuestModel::OnLevelPreWin() {
    if (!CanMakeProgressOnLevelWin())
        return OnLevelEnded();
    // Taken before the coins go in, as they change the room left. State and tracking thus get the
    // number really added, which may be 0.
    const int32_t coins = CoinsForCurrentLevel();
    OnLevelEnded();
    SetCurrentCoins(CurrentCoins() + coins);
    SetStateData("coinsFromLastWin", coins);
    if (Tracking())
        Tracking()->TrackCoinsAdded(*this, coins);
}

// --- Value ---

float PiggyBankQuestModel::CurrentValueMultiplier() const {
    const int32_t standard =
        Generator() ? Generator()->PiggyBankStandardCoinsForPrice(hardItem ? hardItem->Price() : 0) : 0;
    // Compares the bank with what its price buys normally: 1500 coins against a standard 1000 give
    // 1.5. A standard amount below 1, as without a generator, gives 0 instead of a division by
    // zero.
    return standard < 1 ? 0 : PurchaseMathUtil::RoundToFloatCustom(float(CurrentCoins()) / float(standard), 1);
}
float PiggyBankQuestModel::PriceOf(int32_t coins) const {
    return Generator() ? std::max(0.0f, Generator()->StandardPriceForCoins(coins)) : 0;
}
int32_t PiggyBankQuestModel::GetOfferPriceDiscountFrom(float preDiscountPrice) const {
    // Without a store item the two prices are equal, so the discount is 0. Otherwise a former
    // price of 10 and a price of 6 give (10 - 6) / 10 * 100 = 40 percent, and a price above the
    // former one gives 0, not a negative discount.
    const float price = hardItem ? hardItem->Price() : preDiscountPrice;
    return preDiscountPrice <= 0
               ? 0
               : std::max(0, PurchaseMathUtil::RoundToIntCustom((preDiscountPrice - price) / preDiscountPrice * 100));
}

// --- Time ---

int64_t PiggyBankQuestModel::TimeUntilLastChance() const {
    return std::max<int64_t>(0, LastHeardTime::MillisecondsLeft(LastChanceStartAt()));
}
bool PiggyBankQuestModel::IsOnLowTime() const {
    // The whole period handed over runs from the bank's start to the last chance, so low time is
    // measured against the time for filling. During the last chance itself it is never low.
    return !IsPastLastChanceStart() &&
           ILowTimeProvider::IsOnLowTime(TimeUntilLastChance(), LastChanceStartAt() - StartTime());
}
bool PiggyBankQuestModel::HasFailed() const {
    // A bank with 300 coins and a minimum of 500 fails when the last chance starts. A purchase
    // under way, or a level that may still add coins, holds that back, so the bank does not vanish
    // before the result is known.
    return IsPastLastChanceStart() && !HasMetMinCoins() && !awaitsPurchase && !mayLevelAddCoins;
}

void PiggyBankQuestModel::TryTrackLastChance() {
    // Each Refresh comes through here, so the tracked flag is tested to report the start only
    // once. A failed bank has no last chance to report.
    if (Tracking() && !LastChanceTracked() && IsBaseActive() && IsPastLastChanceStart() && !HasFailed() &&
        TimeLeft() > 0)
        Tracking()->TrackLastChanceStart(*this);
}
void PiggyBankQuestModel::TryTrackExpiration() {
    // Reached from Refresh as well as from a change of state, so an expiry that happened before
    // this model was loaded is also noticed.
    if (Tracking() && !ExpirationTracked() && State() == QuestModelState::Expired)
        Tracking()->TrackExpiration(*this);
}
void PiggyBankQuestModel::OnStateChanged(const gs::quest::QuestEventArgs &event) {
    if (event.Id == Id())
        TryTrackExpiration();
}

// --- Popups ---

bool PiggyBankQuestModel::HasSeenFtue() const { return user->GetComponent<Tutorials>()->HasCompleted(FTUE); }
void PiggyBankQuestModel::SetHasSeenFtue(bool value) { user->GetComponent<Tutorials>()->SetCompleted(FTUE, value); }

bool PiggyBankQuestModel::CanSurfaceOnMapEntry() {
    if (!IsActive())
        return false;
    // The introduction takes precedence and is bound by neither the count nor the cooldown of the
    // last chance.
    if (!HasSeenFtue() && FtueEnabled())
        return true;
    // A negative cooldown turns these showings off altogether.
    if (!IsPastLastChanceStart() || CurrentLastChanceSurfaceCount() >= LastChanceMaxSurfaceCount() ||
        LastChanceSurfaceCooldown() < 0)
        return false;
    // The time of the last showing is 0 after a reset, so the first showing does not have to wait
    // for an ordinary cooldown.
    return TimeSince(LastChanceLastSurfacedTs(), NowInMilliseconds()) > LastChanceSurfaceCooldown();
}

void PiggyBankQuestModel::MarkMainPopupSeen(bool openedFromBadge) {
    SetHasSeenFtue(true);
    // Opening the popup by the badge does not use up one of the limited last chance showings, nor
    // does it restart their cooldown.
    if (openedFromBadge) {
        SetHasSeenBadge(true);
    } else if (IsPastLastChanceStart()) {
        SetStateData("lastChancePopupCount", CurrentLastChanceSurfaceCount() + 1);
        SetStateData("lastChancePopupLastShownTs", NowInMilliseconds());
    }
    // Makes the badge redraw, so that its pip goes once the badge counts as seen.
    Services::Event()->Dispatch<RefreshPiggyBankBadge>();
}

// --- The purchase ---

void PiggyBankQuestModel::Purchase(std::shared_ptr<RewardSetData> rewardSetData, const Action &onPurchaseAbort) {
    const auto refuse = [&onPurchaseAbort](const std::string &why) {
        BankLogger().Error(why);
        onPurchaseAbort();
    };
    const QuestModelState state = State();
    if (!HasMetMinCoins() || state == QuestModelState::Completed || state == QuestModelState::RewardsGranted)
        return refuse("Tried to purchase invalid PiggyBank.");
    if (!hardItem)
        return refuse("Tried to purchase PiggyBank without store item for SKU: " + Sku());
    // Noted before the service is called, since OnBought ignores a payment unless one is pending,
    // and the result might be reported during the call.
    awaitsPurchase = true;
    buyer = PlayerNow();
    SetStateData("purchasePending", true);
    // Held in a member, so that the context outlives this method. Its coins are those of this
    // moment.
    purchase = std::make_shared<PiggyBankPurchaseContext>(Id(), hardItem.get(), Sku(), CurrentCoins(),
                                                          std::move(rewardSetData));
    try {
        ServiceRef<IPurchaseService>()->Purchase(*purchase);
    } catch (const std::exception &error) {
        BankLogger().Error(std::string(error.what()));
        StopWaiting();
        throw;
    }
}

void PiggyBankQuestModel::StopWaiting() {
    // The member covers the running game, and the state below is what a later start finds, so both
    // have to be cleared together.
    awaitsPurchase = false;
    SetStateData("purchasePending", false);
}

void PiggyBankQuestModel::OnPurchaseSuccess(PurchaseSuccessEvent &event) {
    if (event.storeItem && event.storeItem->ProductId == Sku())
        OnBought();
}
void PiggyBankQuestModel::OnUnawaitedItemGranted(UnawaitedItemGranted &event) {
    if (!event.Item || event.Item->ProductId != Sku() || !IsPurchasePending())
        return;
    // Has to come before OnBought, while the bank is not yet completed and still holds the coins
    // to compare.
    GrantCoinsSince(event);
    OnBought();
}
// Pays out the coins that came into the bank between the tap on the price and the payment.
void PiggyBankQuestModel::GrantCoinsSince(const UnawaitedItemGranted &payment) const {
    const auto paid = std::ranges::find(payment.Item->Rewards, Store::Currencies::COINS, &RewardModel::Key);
    // If the payment covered 800 coins and the bank now holds 850, the other 50 are granted.
    // Nothing is added if the item lists no coins or covers at least as many as the bank holds.
    const int32_t more = paid == payment.Item->Rewards.end() ? 0 : CurrentCoins() - paid->Quantity;
    if (more > 0)
        ServiceRef<IRewardService>()->Apply(RewardModel(std::string(Store::Currencies::COINS), more), payment.Source);
}
void PiggyBankQuestModel::OnPurchaseFailure(PurchaseFailureEvent &event) {
    // A purchase that was already pending may still be paid, so the bank goes on waiting.
    const bool isExisting = event.failure.Reason == StorekitFailureReason::ExistingPurchasePending;
    // Failures of other products arrive here too, and must not end the wait for this bank.
    if (awaitsPurchase && !isExisting && hardItem && hardItem->IsSoldAs(event.productSku))
        StopWaiting();
}

// Ignores a payment for an earlier bank.
void PiggyBankQuestModel::OnBought() {
    if (!IsPurchasePending())
        return;
    // Clearing the mark first makes a second report of the same payment stop at the test above, so
    // the bank is tracked and completed once.
    StopWaiting();
    if (Tracking())
        Tracking()->TrackPurchaseSuccess(*this);
    ForceComplete();
    Services::Event()->Dispatch<CheckMapBadges>();
}

void PiggyBankQuestModel::ForceComplete() {
    // Relies on the order of the states: whatever comes after AbleToComplete needs no completing.
    if (State() > QuestModelState::AbleToComplete)
        return;
    if (!questManager().ForceComplete(Id()))
        return BankLogger().Error("Failed to complete PiggyBank with Id: {0}", Id());
    ServiceRef<QuestStateController>()->Check();
    Services::Event()->Dispatch<CheckMapBadges>();
}

std::string PiggyBankQuestModel::GetAnalyticState() { return Tracking() ? Tracking()->GetStateString(*this) : ""; }

// --- For testers ---

void PiggyBankQuestModel::DebugSetHasSeenBadge(bool value) {
    SetHasSeenBadge(value);
    badgeSliderShown = value;
}
void PiggyBankQuestModel::DebugResetQuest() {
    ResetQuestData();
    questManager().ResetQuest(Id());
    ServiceRef<QuestStateController>()->Check();
    Services::Event()->Dispatch<CheckMapBadges>();
}
void PiggyBankQuestModel::DebugRegenerateCoinOfferData() {
    // Goes past the check in TryGenerateCoinOfferData that would keep the present offer. Coins
    // already in the bank stay, up to the new maximum.
    if (State() != QuestModelState::Locked)
        GenerateFromHistory();
}
void PiggyBankQuestModel::DebugGenerateFakeOffer(float avgPurchasePrice, int32_t daysSincePurchase) {
    if (State() == QuestModelState::Locked)
        return;
    // SaveOfferData keeps the larger of the old and new amounts, so the bank is emptied first to
    // begin with the coins of the made-up offer.
    SetCurrentCoins(0);
    SaveOfferData(Generator()->GenerateOffer(avgPurchasePrice, daysSincePurchase));
}
int32_t PiggyBankQuestModel::DebugGetCoinsForDollars(float dollars) const {
    return Generator()->PiggyBankStandardCoinsForPrice(dollars);
}
float PiggyBankQuestModel::DebugGetDollarsForCoins(int32_t coins) const {
    return Generator()->StandardPriceForCoins(coins);
}

void PiggyBankQuestModel::Describe(TypeDescription<PiggyBankQuestModel> type) {
    // The nesting mirrors the event's settings. In "avgPurchasePrice", for instance, each entry
    // has a "max" and its own list by days, whose entries have a "max" and a "mult". Names and
    // types here must agree with the configured ones.
    type.Base<BaseTBQuestModel>().Mark(
        EventSettings()
            .Has<int32_t>("maxWinsReqToFill", "startingCoinsPercent", "lastChancePopupCount", "firstAttemptMultiplier")
            .Has<float>("thresholdValue")
            .Has<bool>("ftueEnabled")
            .Has<int64_t>("lastChancePopupCooldown")
            .Has<Dictionary>("priceCalculation",
                             EventSettings().Has<float>("offset", "avgPurchasePriceWeight", "daysSincePurchaseWeight",
                                                        "maxPriceInput", "maxDaysInput", "minResult", "maxResult",
                                                        "underageResultOverride"))
            .Has<Dictionary>(
                "valueMultiplierCalculation",
                EventSettings()
                    .Has<float>("underageResultOverride")
                    .Has<List>("avgPurchasePrice",
                               EventSettings().Has<float>("max").Has<List>(
                                   "daysSincePurchase", EventSettings().Has<int32_t>("max").Has<float>("mult"))))
            .Has<Dictionary>("coinsPerDollarCalculation",
                             EventSettings().Has<float>("priceMultiplier", "priceExponent")));
}
DESCRIBED_TYPE(PiggyBankQuestModel, "Tarrowby.PiggyBankQuestModel")

}
