#pragma once

#include "Game/Configuration/Economy/GenericWeightedPayoutTable.h"

namespace Tarrowby {

// A box that opens after some time: as the configuration defines it, and as a player owns it.
class FomoBox final : public Norvex::IFromObject, public Norvex::IWeight {
public:
    using Table = GenericWeightedPayoutTable<Norvex::WeightedRewardModel>;
    static constexpr int32_t HOUR_IN_SECONDS = 3600;

    int32_t weight = 0;
    std::optional<std::string> InstanceId;
    std::optional<std::string> TierId;
    // The key of the box's picture.
    std::optional<std::string> AssetKey;
    int32_t DurationSeconds = HOUR_IN_SECONDS;
    // The maximum is never drawn, unless it is the minimum.
    int32_t MinCoinCount = 0;
    int32_t MaxCoinCount = 0;
    int32_t MinBoosterCount = 0;
    int32_t MaxBoosterCount = 0;
    int32_t MinTimedBoosterCount = 0;
    int32_t MaxTimedBoosterCount = 0;
    Table BoosterPayoutTable;
    Table TimedBoosterPayoutTable;
    // Not stored.
    bool IsFtueBox = false;

    int32_t Weight() const override { return weight; }
    int32_t MinTimedBoosterMinutes() const;
    int32_t MaxTimedBoosterMinutes() const;
    // Picks the rewards at random, and adds up those with the same key. Grants nothing.
    Norvex::RewardModels Open();

    void FromObject(const Value &value) override;
    // Returns the fields that FromObject reads. The result shares no data with the configuration.
    Dictionary ToObject() const;

private:
    static int32_t GenerateRandomSeed();

    std::optional<RandomGenerator> CoinCountRandom;
};

}
