#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

// The two wheels. Times are seconds.
namespace Tarrowby {

class DailySpinnerConfig final : public Norvex::AbstractConfigRoot {
public:
    bool Enabled = true;
    int32_t cooldownTime = 0;
    int32_t minimumLevel = 0;
    std::optional<std::string> oddsDisclosureURL;
    // From 0 on, the cooldown ends at the latest so long after midnight.
    int32_t dailyCooldownResetOffsetSec = -1;
    // The items that further spins are bought as; the last is for all that follow.
    std::vector<std::string> StoreItemIds;
    // The reward key of what it draws from.
    std::optional<std::string> payoutTableId;
    int32_t maxNumPurchases = 0;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<DailySpinnerConfig> type);
};

// Its defaults hold only from the first reading on, so they stand there.
class DailySpinnerV2Config final : public Norvex::AbstractConfigRoot {
public:
    static constexpr int32_t unlimitedRespins = -1;

    bool Enabled = true;
    int64_t CooldownTimeSeconds = 0;
    int32_t UnlockLevel = 0;
    // Else the odds are behind the address.
    bool UseInGameOddsDisclosure = false;
    std::string OddsDisclosureURL;
    // A weighted table, which the wheel reads itself.
    Value PayoutConfig;
    // Spins for an advert.
    int32_t RespinLimit = 0;
    int32_t SpinCostCoins = 0;
    // The badge shows the time to the free spin once it is no longer than this; below 0 always.
    int64_t TimerPipTimeLeftThresholdSeconds = 0;

    void FromObject(const Value &value) override;
    void Check() const override;
    static void Describe(TypeDescription<DailySpinnerV2Config> type);
};

}
