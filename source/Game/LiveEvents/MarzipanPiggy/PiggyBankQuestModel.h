#pragma once

#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/MarzipanPiggy/IPiggyBankQuestModel.h"
#include "Game/LiveEvents/MarzipanPiggy/PiggyBankOfferGenerator.h"

#include "Engine/LiveEvents/ILowTimeProvider.h"
#include "Engine/Rewards/RewardSetData.h"

namespace MatchGame {
struct LevelPreWinEvent;
}
namespace Norvex {
struct PurchaseFailureEvent;
struct PurchaseSuccessEvent;
struct QuestStateReset;
}

namespace Tarrowby {

class HardStoreItem;
class PiggyBankPurchaseContext;
class PiggyBankQuestTracking;
struct UnawaitedItemGranted;

// The Marzipan Piggy: each first win of a level puts coins into a bank, which the player can buy once it holds enough.
// Its price and size are an offer made for him (PiggyBankOfferGenerator). At the end comes a last chance: no more coins
// are added, and a bank that holds too little can't be bought any more.
class PiggyBankQuestModel : public BaseTBQuestModel, public IPiggyBankQuestModel, public Norvex::ILowTimeProvider {
public:
    static constexpr std::string_view AnalyticCategory = "sale";
    static constexpr std::string_view DefaultAnalyticState = "NOT_FULL";

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;
    bool IsActive() const override;
    bool HasProgressed() const override { return false; }
    bool CanMakeProgressOnLevelWin() const override { return mayLevelAddCoins && CoinsForCurrentLevel() > 0; }
    bool WillLoseProgressOnLoss() const override { return CanMakeProgressOnLevelWin(); }
    // Whether a win of the next level would add coins.
    bool MayNextLevelAddCoins() const;
    // Does nothing, since the activation is tracked with the first offer.
    void TrackActivation() override {}

    // --- Settings ---

    bool FtueEnabled() const { return ConfigData<bool>("ftueEnabled", false); }
    int32_t LastChanceMaxSurfaceCount() const { return ConfigData<int32_t>("lastChancePopupCount", 0); }
    // The least time between two popups of the last chance, in milliseconds. Negative means that the popup never opens
    // by itself.
    int64_t LastChanceSurfaceCooldown() const { return ConfigData<int64_t>("lastChancePopupCooldown", -1); }
    int32_t FirstAttemptMultiplier() const { return ConfigData<int32_t>("firstAttemptMultiplier", 1); }
    // When the last chance begins, in Unix milliseconds. There is none if the event doesn't set this.
    int64_t LastChanceStartAt() const { return GetVarsData<int64_t>("lastChanceStartAt", EndTime()); }

    // --- Saved state ---

    int32_t CurrentCoins() const { return GetStateData<int32_t>("currentCoins", 0); }
    void SetCurrentCoins(int32_t coins);
    int32_t MaxCoins() const { return GetStateData<int32_t>("maxCoins", -1); }
    int32_t MinCoins() const { return GetStateData<int32_t>("minCoins", -1); }
    int32_t StartCoins() const { return GetStateData<int32_t>("startCoins", 0); }
    int32_t CoinsPerWinBase() const { return GetStateData<int32_t>("coinsPerWinBase", 0); }
    // -1 before the first win.
    int32_t CoinsFromLastWin() const { return GetStateData<int32_t>("coinsFromLastWin", -1); }
    std::string Sku() const { return GetStateData<std::string>("sku", ""); }
    float AnalyticPrice() const { return GetStateData<float>("price", 0); }
    float FullValueMultiplier() const { return GetStateData<float>("fullValueMultiplier", 2); }
    float ThresholdValueMultiplier() const { return GetStateData<float>("thresholdValueMultiplier", 0); }
    float AnalyticCurrentValueMultiplier() const { return GetStateData<float>("currentValueMultiplier", 0); }
    // What the player had paid on average, and the days since his last purchase, when the offer was made. After a
    // restart the offer is made from the same values again.
    float AveragePurchasePrice() const { return GetStateData<float>("avgPurchasePrice", 0); }
    int32_t DaysSincePurchase() const { return GetStateData<int32_t>("daysSincePurchase", 0); }
    bool UseSavedInputs() const { return GetStateData<bool>("useSavedInputs", false); }
    bool HasSeenBadge() const { return GetStateData<bool>("hasSeenBadge", false); }
    void SetHasSeenBadge(bool value) { SetStateData("hasSeenBadge", value); }
    int32_t CurrentLastChanceSurfaceCount() const { return GetStateData<int32_t>("lastChancePopupCount", 0); }
    int64_t LastChanceLastSurfacedTs() const { return GetStateData<int64_t>("lastChancePopupLastShownTs", 0); }
    bool LastChanceTracked() const { return GetStateData<bool>("lastChanceTracked", false); }
    void SetLastChanceTracked(bool value) { SetStateData("lastChanceTracked", value); }
    bool ExpirationTracked() const { return GetStateData<bool>("expirationTracked", false); }
    void SetExpirationTracked(bool value) { SetStateData("expirationTracked", value); }
    // Saved as a tutorial of the player's, so it outlasts the event.
    bool HasSeenFtue() const;
    void SetHasSeenFtue(bool value);

    // --- Kept until the next start ---

    bool HasGeneratedValidCoinOffer() const { return hasGeneratedValidCoinOffer; }
    // The coins that the popup and the badge have shown last.
    int32_t PreviousCoins() const { return previousCoins; }
    void SetPreviousCoins(int32_t coins) { previousCoins = coins; }
    int32_t BadgePreviousCoins() const { return badgePreviousCoins; }
    void SetBadgePreviousCoins(int32_t coins) { badgePreviousCoins = coins; }
    bool BadgeSliderShown() const { return badgeSliderShown; }
    void SetBadgeSliderShown(bool value) { badgeSliderShown = value; }
    // The product that the bank is sold as, or null.
    const HardStoreItem *HardItem() const { return hardItem.get(); }

    // --- Derived values ---

    int32_t CoinsForCurrentLevel() const override;
    bool HasMetMinCoins() const { return CurrentCoins() >= MinCoins(); }
    bool HasMetMaxCoins() const override { return CurrentCoins() >= MaxCoins(); }
    // In milliseconds.
    int64_t TimeUntilLastChance() const;
    bool IsPastLastChanceStart() const { return TimeUntilLastChance() < 1; }
    bool IsOnLowTime() const override;
    // Whether the bank can't reach MinCoins any more, because no coins are added during the event's last chance.
    bool HasFailed() const;
    float CurrentValueMultiplier() const;
    // What the coins cost in the store, in dollars.
    float PreDiscountPrice() const { return PriceOf(CurrentCoins()); }
    float PreviousPreDiscountPrice() const { return PriceOf(previousCoins); }
    int32_t CurrentPriceDiscount() const { return GetOfferPriceDiscountFrom(PreDiscountPrice()); }
    int32_t PreviousPriceDiscount() const { return GetOfferPriceDiscountFrom(PreviousPreDiscountPrice()); }
    int32_t GetOfferPriceDiscountFrom(float preDiscountPrice) const;
    std::string GetAnalyticState();

    // --- Actions ---

    // onPurchaseAbort is called if the bank can't be bought now.
    void Purchase(std::shared_ptr<Norvex::RewardSetData> rewardSetData, const Action &onPurchaseAbort);
    // Whether the popup should open by itself: to explain the bank, or for the last chance.
    bool CanSurfaceOnMapEntry() override;
    void MarkMainPopupSeen(bool openedFromBadge);
    void MarkPriceBannerAnimationSeen() { previousCoins = CurrentCoins(); }
    void ForceComplete();

    // --- For testers ---

    void DebugSetHasSeenFtue(bool value) { SetHasSeenFtue(value); }
    void DebugSetHasSeenBadge(bool value);
    void DebugResetQuest();
    void DebugSetCurrentCoins(int32_t coins) { SetCurrentCoins(coins); }
    void DebugRegenerateCoinOfferData();
    void DebugGenerateFakeOffer(float avgPurchasePrice, int32_t daysSincePurchase);
    int32_t DebugGetCoinsForDollars(float dollars) const;
    float DebugGetDollarsForCoins(int32_t coins) const;

    static void Describe(TypeDescription<PiggyBankQuestModel> type);

protected:
    void AddEventListeners() override;
    void RemoveEventListeners() override;

private:
    const PiggyBankOfferGenerator *Generator() const { return GetComponent<PiggyBankOfferGenerator>(); }
    PiggyBankQuestTracking *Tracking() const { return GetComponent<PiggyBankQuestTracking>(); }
    float PriceOf(int32_t coins) const;
    bool IsPurchasePending() const { return GetStateData<bool>("purchasePending", false); }

    void ResetQuestData();
    void TryGenerateCoinOfferData();
    void GenerateFromHistory();
    void SaveOfferData(const std::optional<PiggyBankOfferGenerator::Offer> &offer);
    void TryUpdateHardItem();
    void TryTrackLastChance();
    void TryTrackExpiration();
    void Refresh();

    void OnStateChanged(const gs::quest::QuestEventArgs &event);
    void OnQuestReset(Norvex::QuestStateReset &event);
    void OnLevelLoaded() { mayLevelAddCoins = MayNextLevelAddCoins(); }
    void OnLevelPreWin();
    void OnLevelEnded() { mayLevelAddCoins = false; }
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event);
    void OnPurchaseFailure(Norvex::PurchaseFailureEvent &event);
    void OnUnawaitedItemGranted(UnawaitedItemGranted &event);
    void GrantCoinsSince(const UnawaitedItemGranted &payment) const;
    void OnBought();
    void StopWaiting();

    bool hasGeneratedValidCoinOffer = false;
    int32_t previousCoins = 0;
    int32_t badgePreviousCoins = 0;
    bool badgeSliderShown = false;
    bool mayLevelAddCoins = false;
    bool awaitsPurchase = false;
    // The social id of the player who has started the purchase.
    std::optional<std::string> buyer;
    std::shared_ptr<HardStoreItem> hardItem;
    std::shared_ptr<PiggyBankPurchaseContext> purchase;
};

// Reports the bank's offer, filling, purchase and expiry to analytics, with details such as the offer's price.
class PiggyBankQuestTracking final : public BaseQuestTracking {
public:
    void TrackOfferGenerated(PiggyBankQuestModel &model);
    void TrackCoinsAdded(PiggyBankQuestModel &model, int32_t coinsAdded);
    void TrackLastChanceStart(PiggyBankQuestModel &model);
    void TrackPurchaseSuccess(PiggyBankQuestModel &model) { Track(model, "PiggyBank_Purchased", ""); }
    void TrackExpiration(PiggyBankQuestModel &model);
    void ForceTrackProgress(PiggyBankQuestModel &model) { SendTaskProgressEvent(model, GetCompletionRate(model)); }

    std::string GetEventId(Norvex::IEventModel &) const override { return "PiggyBank"; }
    std::string EventCategory() const override { return std::string(PiggyBankQuestModel::AnalyticCategory); }
    std::string GetStateString(Norvex::IEventModel &model) const override;
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetScore(Norvex::IEventModel &model) const override;
    Details GetData(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<PiggyBankQuestTracking> type);

private:
    void Track(PiggyBankQuestModel &model, std::string newAction, std::string newSubAction);

    std::optional<std::string> action = "coins_added";
    std::optional<std::string> subAction = "";
};

}
