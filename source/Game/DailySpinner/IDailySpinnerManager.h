#pragma once

#include "Engine/Rewards/RewardModel.h"

#include <map>
#include <memory>
#include <optional>

namespace Norvex {
class WeightedPayoutTable;
}

namespace Tarrowby {

class SoftStoreItem;

// The older of the two daily wheels. One spin is free for each run of the timebox "DailySpinnerCooldown"; more are
// bought. DailySpinnerChanged is sent whenever an answer of this interface may have changed, and
// DailySpinnerConsumeSpin at each spin.
class IDailySpinnerManager {
public:
    // Prizes that are granted in place of others, by the keys of those others.
    using FallbackMap = std::map<std::string, std::shared_ptr<Norvex::RewardModel>>;

    virtual ~IDailySpinnerManager() = default;

    // The table that the wheel draws from. May be null.
    virtual Norvex::WeightedPayoutTable *PayoutTable() const = 0;
    // Draws a prize, and grants it or the one that fallbackMap has in its place. Returns the prize that was drawn, if
    // any.
    virtual std::optional<Norvex::RewardModel> GrantReward(const FallbackMap &fallbackMap) = 0;
    // The store item that sells the next extra spin. May be null.
    virtual std::shared_ptr<SoftStoreItem> StoreItem() const = 0;
    virtual void ConsumeSpin() = 0;
    virtual void ShowRewardPopup() = 0;
    // Whether the clock can be trusted, and there is a connection.
    virtual bool IsValid() const = 0;
    // Whether the wheel is on, and the player has been introduced to it.
    virtual bool SpinnerEnabled() const = 0;
    virtual bool CanSpin() const = 0;
    virtual void OpenOddsDisclosure() = 0;
    virtual bool CanBuyExtraSpin() const = 0;
    // The spins that the player has left, including the free one.
    virtual int32_t DailySpins() const = 0;
    // How many spins the player has bought since the last free one.
    virtual int32_t ExtraSpinsPurchased() const = 0;
    virtual void SetExtraSpinsPurchased(int32_t count) = 0;
};

}
