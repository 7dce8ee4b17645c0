#pragma once

#include "Game/Rewards/RewardModelExposedData.h"
#include "Game/Store/IOutOfCoinsService.h"

#include "Foundation/Types.h"

namespace Tarrowby {

class HardStoreItem;
class OutOfCoinsConfig;
struct BonusReward;

// Puts together the three bundles that a player without enough coins is offered. The first one, the anchor, depends on
// how many coins he has, the others on what he has bought before and how long ago.
class OutOfCoinsService final : public IOutOfCoinsService {
public:
    struct OutOfCoinsBundleData {
        // The item's SKU in the device's store.
        std::string StorekitSku;
        // The usual price of the coins and the bonus, which can be shown crossed out: in dollars, and as a text in the
        // player's currency. CalculatedDiscount is the share of it that he saves. All are 0 or empty if there is no
        // such price.
        double StrikePrice = 0;
        std::string CalculatedStrikePriceString;
        float CalculatedDiscount = 0;
        Tarrowby::RewardModelExposedData RewardModel;
        std::optional<RewardModelExposedData> BonusRewardModel;
        std::string AnalyticsName;

        static void Describe(TypeDescription<OutOfCoinsBundleData> type);
    };
    struct OutOfCoinsBundleSet {
        OutOfCoinsBundleData AnchorBundleData;
        OutOfCoinsBundleData DynamicBundle2Data;
        OutOfCoinsBundleData DynamicBundle3Data;
    };

    bool IsEnabled() const override;
    std::shared_ptr<Norvex::PopupConfig> TryCreateOffer(const Occasion &occasion) override;
    // Nullopt unless all three bundles can be filled.
    std::optional<OutOfCoinsBundleSet> TryGenerateOutOfCoinsBundleSet() const;
    bool TryForceSurfaceOutOfCoinsPopupInContext(std::string_view context, bool canPlayVideoAd,
                                                 int32_t &forcedPopupDelayMs) override;

    // In whole dollars and days; 1 and 1000 for a player who has never bought.
    int32_t GetAverageTransactionValueInt() const;
    int32_t GetDaysSinceLastPurchaseRoundedUp() const;
    // For testers; 0 ends the override.
    void SetDebugOverrideAtv(int32_t value) { debugOverrideAtv = value; }
    void SetDebugOverrideDslp(int32_t value) { debugOverrideDslp = value; }
    void ResetDebugOverrides() { debugOverrideAtv = debugOverrideDslp = 0; }

    static void Describe(TypeDescription<OutOfCoinsService> type);

private:
    using Bundle = std::optional<OutOfCoinsBundleData>;

    Bundle TryGenerateAnchorBundleData() const;
    Bundle TryGenerateDynamicBundleData(float price, const std::optional<BonusReward> &bonus, std::string name) const;
    float CalculatePrice2() const;
    float CalculatePrice3(float price2) const;
    Bundle GenerateOutOfCoinsBundleData(const HardStoreItem &item, const std::optional<BonusReward> &bonus,
                                        const RewardModelExposedData &reward, std::string name) const;
    std::optional<RewardModelExposedData> TryDrawBonus(int32_t coins) const;
    int32_t BonusAmount(int32_t coins) const;
    void AddStrikePrice(OutOfCoinsBundleData &bundle, float price) const;

    int32_t debugOverrideAtv = 0;
    int32_t debugOverrideDslp = 0;
};

}
