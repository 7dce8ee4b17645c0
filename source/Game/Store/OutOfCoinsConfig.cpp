/*
 * Reads the settings of the out-of-coins offer from the "outOfCoins" root of the configuration.
 * OutOfCoinsConfig::FromObject is the entry point, and the readers of the nested structs fill the
 * containers, entries and bonuses beneath it. Parts held in a std::optional may be absent, and
 * OutOfCoinsService then refuses whatever depends on them.
 */
#include "Game/Store/OutOfCoinsConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

void BonusReward::FromObject(const Value &value) {
    ConfigReader(value).ReadDefaulted("behavior", Behavior).Read("definedReward", DefinedReward);
}

// An entry without a reward is passed over when the anchor is chosen. One without a bonusReward
// still sells its coins, but has no strike price.
void AnchorBundleEntry::FromObject(const Value &value) {
    ConfigReader(value)
        .ReadDefaulted("coinBalanceMin", CoinBalanceMin)
        .ReadDefaulted("coinBalanceMax", CoinBalanceMax)
        .ReadDefaulted("storekitSku", StorekitSku)
        .Read("reward", RewardModel)
        .Read("bonusReward", BonusReward);
}

void AnchorBundleContainer::FromObject(const Value &value) {
    // Cleared first, so that reading the configuration again replaces the entries instead of
    // adding to them.
    AnchorBundleEntries.clear();
    // The names are dropped and only the order of the map is kept. It matters, because the first
    // matching entry wins when ranges overlap.
    for (const auto &[name, entry] : ConfigReader::To<ConfigMap<AnchorBundleEntry>>(value))
        AnchorBundleEntries.push_back(entry);
}

void DynamicBundlesContainer::FromObject(const Value &value) {
    // The maximum prices are applied last when prices are calculated, so one that stays at 0 lets
    // no price rise above 0.
    ConfigReader(value)
        .ReadDefaulted("alpha2", Alpha2)
        .ReadDefaulted("beta2", Beta2)
        .ReadDefaulted("minPrice2", MinPrice2)
        .ReadDefaulted("maxPrice2", MaxPrice2)
        .Read("bonusReward2", BonusReward2)
        .ReadDefaulted("alpha3", Alpha3)
        .ReadDefaulted("beta3", Beta3)
        .ReadDefaulted("maxPrice3", MaxPrice3)
        .Read("bonusReward3", BonusReward3);
}

void BonusRewardsPool::FromObject(const Value &value) {
    ConfigReader(value)
        .ReadDefaulted("alphaR", AlphaR)
        .ReadDefaulted("betaR", BetaR)
        .ReadDefaulted("minQty", MinQty)
        .ReadAnew("weightedRewardModels", WeightedRewardModels);
}

// Naming a context isn't enough to open the popup there: forcedPopup starts as false and has to be
// switched on.
void ForcePopupEntry::FromObject(const Value &value) {
    ConfigReader(value)
        .ReadDefaulted("forcedPopup", ForcedPopup)
        .ReadDefaulted("forcedPopupDelay", ForcedPopupDelay)
        .ReadDefaulted("cooldownPurchase", CooldownPurchase)
        .ReadDefaulted("cooldownX", CooldownX)
        .ReadDefaulted("cooldownQuit", CooldownQuit)
        .ReadDefaulted("walletForcedMin", WalletForcedMin)
        .ReadDefaulted("walletForcedMax", WalletForcedMax)
        .ReadDefaulted("adsForced", AdsForced)
        .ReadDefaulted("attemptForcedMin", AttemptForcedMin)
        .ReadDefaulted("attemptForcedMax", AttemptForcedMax);
}

void OutOfCoinsConfig::FromObject(const Value &value) {
    // A fresh object supplies the fallback values, so they are written down once, in the
    // initialisers of the class.
    const OutOfCoinsConfig defaults;
    ConfigReader(value)
        .ReadDefaulted("enabled", Enabled, defaults.Enabled)
        .Read("anchorBundleContainer", MainAnchorBundleContainer)
        .Read("dynamicBundlesContainer", MainDynamicBundlesContainer)
        .Read("bonusRewardsPool", MainBonusRewardsPool)
        .Read("forcePopupContainer", MainForcePopupContainer)
        .ReadDefaulted("discountThreshold", DiscountThreshold, defaults.DiscountThreshold)
        .ReadDefaulted("priceExponent", PriceExponent, defaults.PriceExponent)
        .ReadDefaulted("priceMultiplier", PriceMultiplier, defaults.PriceMultiplier);
}

void OutOfCoinsConfig::Describe(TypeDescription<OutOfCoinsConfig> type) {
    type.Mark(ConfigRootAttribute{"outOfCoins"});
}
DESCRIBED_TYPE(OutOfCoinsConfig, "Tarrowby.OutOfCoinsConfig")
DESCRIBED_TYPE(ConfigRootHandler<OutOfCoinsConfig>, "Tarrowby.OutOfCoinsConfigHandler")

}
