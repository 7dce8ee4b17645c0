#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

// The configurations of the two daily wheels. Times are seconds.
namespace Tarrowby {

class DailySpinnerConfig final : public Norvex::AbstractConfigRoot {
public:
    bool Enabled = true;
    int32_t cooldownTime = 0;
    int32_t minimumLevel = 0;
    std::optional<std::string> oddsDisclosureURL;
    // How many seconds after midnight the cooldown ends at the latest. Below 0, only cooldownTime counts.
    int32_t dailyCooldownResetOffsetSec = -1;
    // The store items of the further spins, in their order. The last one is for all that follow, too.
    std::vector<std::string> StoreItemIds;
    // The reward key of the table that the wheel draws from.
    std::optional<std::string> payoutTableId;
    int32_t maxNumPurchases = 0;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<DailySpinnerConfig> type);
};

// The defaults are set by FromObject, not by the constructor, so they hold only once the configuration has been read.
class DailySpinnerV2Config final : public Norvex::AbstractConfigRoot {
public:
    static constexpr int32_t unlimitedRespins = -1;

    bool Enabled = true;
    int64_t CooldownTimeSeconds = 0;
    int32_t UnlockLevel = 0;
    // If false, the odds are at OddsDisclosureURL.
    bool UseInGameOddsDisclosure = false;
    std::string OddsDisclosureURL;
    // The weighted table of the rewards that the wheel draws from.
    Value PayoutConfig;
    // How many spins adverts can bring; -1 for any number.
    int32_t RespinLimit = 0;
    int32_t SpinCostCoins = 0;
    // The longest time until the next free spin that the map still shows. Below 0 there is no limit.
    int64_t TimerPipTimeLeftThresholdSeconds = 0;

    void FromObject(const Value &value) override;
    void Check() const override;
    static void Describe(TypeDescription<DailySpinnerV2Config> type);
};

}
