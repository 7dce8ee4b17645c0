/*
 * Fills the settings of the two daily wheels from parsed configuration values and registers each
 * under its own root name. The older wheel reads its fields as they come, while the newer one
 * gives a fallback for nearly all of them. Only the newer one has a Check, which rejects a payout
 * table that could not yield a prize. The managers of the wheels then read these objects through
 * the configuration service.
 */
#include "Game/DailySpinner/DailySpinnerConfigs.h"

#include "Game/Rewards/Tables/SimpleWeightedPayoutTable.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

void DailySpinnerConfig::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("enabled", Enabled)
        .Read("cooldownTime", cooldownTime)
        .Read("minimumLevel", minimumLevel)
        .Read("oddsDisclosureURL", oddsDisclosureURL)
        .Read("dailyCooldownResetOffsetSec", dailyCooldownResetOffsetSec)
        .Read("storeItemIds", StoreItemIds)
        .Read("payoutTableId", payoutTableId)
        .Read("maxNumPurchases", maxNumPurchases);
}

void DailySpinnerConfig::Describe(TypeDescription<DailySpinnerConfig> type) {
    type.Mark(ConfigRootAttribute{"dailySpinner"});
}
DESCRIBED_TYPE(DailySpinnerConfig, "Tarrowby.DailySpinnerConfig")
DESCRIBED_TYPE(ConfigRootHandler<DailySpinnerConfig>, "Tarrowby.DailySpinnerConfigHandler")

void DailySpinnerV2Config::FromObject(const Value &value) {
    // With an empty configuration the wheel is on from level 22, gives a free spin after 86400
    // seconds (24 hours), costs 15 coins otherwise and has no limit on advert spins.
    ConfigReader(value)
        .ReadDefaulted("enabled", Enabled, true)
        .ReadDefaulted("cooldownTimeSeconds", CooldownTimeSeconds, 86400)
        .ReadDefaulted("unlockLevel", UnlockLevel, 22)
        .ReadDefaulted("useInGameOddsDisclosure", UseInGameOddsDisclosure, true)
        .ReadDefaulted("oddsDisclosureURL", OddsDisclosureURL, "")
        .ReadAnew("rewardPayoutTable", PayoutConfig)
        .ReadDefaulted("respinLimit", RespinLimit, unlimitedRespins)
        .ReadDefaulted("spinCostCoins", SpinCostCoins, 15)
        .ReadDefaulted("timerPipTimeLeftThresholdSeconds", TimerPipTimeLeftThresholdSeconds, 0);
}

void DailySpinnerV2Config::Check() const {
    // A local table parses the raw PayoutConfig, so the check goes through the same FromObject as
    // the manager's table and changes nothing in this object.
    SimpleWeightedPayoutTable table;
    table.FromObject(PayoutConfig);
    if (table.TotalWeight() == 0)
        throw FormatError(
            "No payout in rewardPayoutTable has a weight, so the wheel is empty. \"enabled\" takes it away");
    // Payouts of weight 0 may lack a key; only those with a weight above 0 need one.
    for (const WeightedRewardModel &payout : table.Payouts())
        if (payout.weight > 0 && payout.Key.empty())
            throw FormatError("A payout in rewardPayoutTable has no reward");
}

void DailySpinnerV2Config::Describe(TypeDescription<DailySpinnerV2Config> type) {
    type.Mark(ConfigRootAttribute{"dailySpinnerV2"});
}
DESCRIBED_TYPE(DailySpinnerV2Config, "Tarrowby.DailySpinnerV2Config")
DESCRIBED_TYPE(ConfigRootHandler<DailySpinnerV2Config>, "Tarrowby.DailySpinnerV2ConfigHandler")

}
