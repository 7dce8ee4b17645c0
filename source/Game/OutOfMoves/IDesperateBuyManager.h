#pragma once

#include "Engine/Rewards/RewardModel.h"

#include <map>
#include <optional>

namespace Tarrowby {

class LossAversionConfig;
class SoftStoreItem;

struct DesperateBuyBoosterHelper {
    // A booster that gives as many moves as its quantity.
    static constexpr std::string_view PLUS_X_MOVES = "DbPlusXMovesBooster";

    // The moves that a reward of the offer gives; 0 for any other reward.
    static int32_t PlusMovesAmount(const Norvex::RewardModel &reward);
};

// Offers further moves to a player who has run out of them. Each purchase within a level leads to the next tier of
// prices and rewards. Each new attempt begins at the first tier.
//
// Callers take the number of attempts from LevelAttemptsHelper, and pass DesperateBuyBoosterHelper::PlusMovesAmount as
// plusMovesAmount.
class IDesperateBuyManager {
public:
    using MovesAmount = int32_t (*)(const Norvex::RewardModel &reward);

    struct RewardData {
        // In the tier's order, but moves from a bonus or an advert come first.
        Norvex::RewardModels Rewards;
        // The parts that add up to BonusMovesTotal.
        std::vector<int32_t> BonusMoveCounts;
        // The number of moves with the bonus for repeated attempts at the level, and without it.
        int32_t BonusMovesTotal = 0;
        int32_t BonusMovesBase = 0;

        bool DoAdditionsApply() const { return BonusMovesBase < BonusMovesTotal; }
        static RewardData Empty() { return {}; }
    };
    struct DisplayData : RewardData {
        DisplayData(RewardData data, int32_t cost, int32_t unDiscountedCost, int32_t discountPercent)
            : RewardData(std::move(data)), Cost(cost), UnDiscountedCost(unDiscountedCost),
              DiscountPercent(discountPercent) {}
        DisplayData(RewardData data, int32_t cost) : DisplayData(std::move(data), cost, cost, 0) {}

        int32_t Cost;
        int32_t UnDiscountedCost;
        int32_t DiscountPercent;

        bool IsSale() const { return Cost < UnDiscountedCost; }
        bool ShowDiscountBadge() const { return DiscountPercent >= 1 && DiscountPercent <= 100; }
    };

    virtual ~IDesperateBuyManager() = default;

    // --- Tiers. A tier that the configuration lacks is logged as an error, and has no price and no rewards. ---

    // Null if the configuration lacks the tier.
    virtual const SoftStoreItem *CurrentTier() const = 0;
    virtual int32_t CurrentTierIndex() const = 0;
    // Goes on to the next tier. The last one repeats.
    virtual void IncrementTier() = 0;
    // For analytics: each reward's part of the price, by the reward's key.
    virtual std::map<std::string, int32_t> CurrentTierCosts(int32_t currentLevelAttempts) const = 0;

    // --- Rewards and prices ---

    virtual RewardData GetRewardData(int32_t tier, int32_t attempts, MovesAmount plusMovesAmount) const = 0;
    RewardData GetRewardData(int32_t attempts, MovesAmount plusMovesAmount) const {
        return GetRewardData(CurrentTierIndex(), attempts, plusMovesAmount);
    }
    virtual RewardData GetAdRewardData(const Norvex::RewardModels &grantedRewards) const = 0;
    virtual RewardData GetBundleMovesRewardData() const = 0;
    // The bonus for a player who has made this many attempts at the level.
    virtual std::optional<Norvex::RewardModel> GetAttemptOfferReward(int32_t attempts) const = 0;

    virtual DisplayData GetDisplayData(int32_t tier, int32_t attempts, MovesAmount plusMovesAmount,
                                       int32_t coins) const = 0;
    DisplayData GetDisplayData(int32_t attempts, MovesAmount plusMovesAmount, int32_t coins) const {
        return GetDisplayData(CurrentTierIndex(), attempts, plusMovesAmount, coins);
    }
    // Whether a player with this many coins can buy the tier at the sale price, SaleThreshold.
    virtual bool CanUseAutoSale(int32_t tier, int32_t coins) const = 0;
    bool CanUseAutoSale(int32_t coins) const { return CanUseAutoSale(CurrentTierIndex(), coins); }
    // Whether the player gets the moves for free this time.
    virtual bool FtueFreeMovesAvailable() const = 0;

    // --- What the popup, the flow and the board's effects tell each other ---

    // If true, the sale price applies at every tier, however many coins the player has.
    virtual bool CanShowSaleFlag() const = 0;
    virtual void SetCanShowSaleFlag(bool value) = 0;
    // Where the moves were bought, for analytics.
    virtual const std::string &PlacementId() const = 0;
    virtual void SetPlacementId(std::string value) = 0;
    // Whether moves have been paid for with coins, and are not on the board yet.
    virtual bool IsInDBPurchaseFlow() const = 0;
    virtual void SetIsInDBPurchaseFlow(bool value) = 0;
    // Whether the player is paying for a bundle whose moves the popup will use.
    virtual bool AwaitsBundle() const = 0;
    virtual void SetAwaitsBundle(bool value) = 0;
    virtual int32_t BundledMovesPurchased() const = 0;
    virtual void SetBundledMovesPurchased(int32_t value) = 0;
    // Set to true if the offer has a button for a video. Nothing reads it, so it blocks no events.
    virtual bool BlockTimedEvents() const = 0;
    virtual void SetBlockTimedEvents(bool value) = 0;
    virtual const RewardData &LastRewardsGranted() const = 0;
    virtual void SetLastRewardsGranted(RewardData value) = 0;

    // --- Settings, explained in DesperateBuyConfig ---

    virtual int32_t SaleThreshold() const = 0;
    virtual float MinRemainingPercent() const = 0;
    virtual bool CanBundleAppearInDBScreen() const = 0;
    virtual bool CanBundleAppearInLCScreen() const = 0;
    virtual bool CanAdsBlockBundles() const = 0;
    virtual bool AdButtonOptional() const = 0;
    virtual bool MovesInBundleIntegrationActive() const = 0;
    virtual bool OptionalAdIncrementsIgnores() const = 0;
    virtual bool BundleIncrementsIgnores() const = 0;
    virtual bool UseShortDBAddSequence() const = 0;
    virtual bool UseShortDBDelayXButton() const = 0;
    virtual float ShortDBXButtonDelayTime() const = 0;
    virtual bool UseShortDBAddVfx2() const = 0;
    virtual float CenterDBAreaDelay() const = 0;
    virtual float TopDBAreaDelay() const = 0;
    virtual float BottomDBAreaDelay() const = 0;
    virtual const LossAversionConfig &LossAversion() const = 0;
};

}
