#pragma once

#include "Game/Rewards/RewardModelExposedData.h"

#include "Engine/Rewards/WeightedRewardModel.h"

// The three bundles that a player without enough coins is offered. The first, the anchor, depends on his balance; the
// prices of the other two depend on his earlier purchases.
namespace Tarrowby {

struct BonusReward {
    // Which bonus there is: -1 is none, 0 the DefinedReward, 1 one from the pool.
    int32_t Behavior = -1;
    std::optional<RewardModelExposedData> DefinedReward;

    void FromObject(const Value &value);
};

struct AnchorBundleEntry {
    // Both limits are included.
    int32_t CoinBalanceMin = 0;
    int32_t CoinBalanceMax = 0;
    std::string StorekitSku;
    std::optional<RewardModelExposedData> RewardModel;
    std::optional<Tarrowby::BonusReward> BonusReward;

    void FromObject(const Value &value);
};

struct AnchorBundleContainer {
    // The first entry whose range includes the player's balance is taken.
    std::vector<AnchorBundleEntry> AnchorBundleEntries;

    void FromObject(const Value &value);
};

// The prices of the second and third bundle, in dollars: ln price2 = ln(average purchase) - Alpha2 ln(days since the
// last purchase) + Beta2; ln price3 = Alpha3 ln price2 + Beta3.
struct DynamicBundlesContainer {
    float Alpha2 = 0;
    float Beta2 = 0;
    float MinPrice2 = 0;
    float MaxPrice2 = 0;
    std::optional<BonusReward> BonusReward2;
    float Alpha3 = 0;
    float Beta3 = 0;
    float MaxPrice3 = 0;
    std::optional<BonusReward> BonusReward3;

    void FromObject(const Value &value);
};

// The bonuses that a bundle may come with. One with a "min_qty" has this quantity instead of its own:
//     min_qty * max(MinQty, coins of the bundle * round(BetaR + AlphaR * ln(days since the last purchase)))
struct BonusRewardsPool {
    float AlphaR = 0;
    float BetaR = 0;
    int32_t MinQty = 0;
    std::vector<Norvex::WeightedRewardModel> WeightedRewardModels;

    void FromObject(const Value &value);
};

// When the popup opens by itself. Times are in milliseconds; 0 means no limit.
struct ForcePopupEntry {
    bool ForcedPopup = false;
    int64_t ForcedPopupDelay = 0;
    // The cooldowns after the player has bought something, closed the popup, or left the game with it open.
    int64_t CooldownPurchase = 0;
    int64_t CooldownX = 0;
    int64_t CooldownQuit = 0;
    int32_t WalletForcedMin = 0;
    int32_t WalletForcedMax = 0;
    // Whether the popup opens even if an advert could be played.
    bool AdsForced = false;
    int32_t AttemptForcedMin = 0;
    int32_t AttemptForcedMax = 0;

    void FromObject(const Value &value);
};

struct ForcePopupContainer {
    Norvex::ConfigMap<ForcePopupEntry> forcePopupDict;

    // Null for an unknown context.
    const ForcePopupEntry *TryGetForcePopupEntry(std::string_view context) const {
        return forcePopupDict.Find(context);
    }
    void FromObject(const Value &value) { Norvex::ConfigReader::Into(value, forcePopupDict); }
};

class OutOfCoinsConfig final : public Norvex::AbstractConfigRoot {
public:
    bool Enabled = false;
    std::optional<AnchorBundleContainer> MainAnchorBundleContainer;
    std::optional<DynamicBundlesContainer> MainDynamicBundlesContainer;
    std::optional<BonusRewardsPool> MainBonusRewardsPool;
    std::optional<ForcePopupContainer> MainForcePopupContainer;
    // A discount is shown only if it is greater than this: 0.17 means 17%.
    float DiscountThreshold = 0;
    // A price in dollars buys PriceMultiplier * price ^ PriceExponent coins.
    float PriceExponent = 0;
    float PriceMultiplier = 0;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<OutOfCoinsConfig> type);
};

}
