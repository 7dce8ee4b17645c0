#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// The rail of the Chocolate Box: a list with the content of each box, in the order of opening.
class ChocolateBoxRailConfig final : public Norvex::AbstractConfigRoot {
public:
    struct RailItem {
        std::string order;
        std::string eventId;
        std::string color;
        // "PrizePool" stands for one of the bonus rewards.
        std::string reward;
        int32_t amount = 0;

        void FromObject(const Value &value);
    };

    std::vector<RailItem> railItems;

    // Null for an index outside the list.
    const RailItem *GetRailItem(int32_t index) const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<ChocolateBoxRailConfig> type);
};

// The bonus rewards. Each box with the reward "PrizePool" gets one of them at random. Always give both fields of a
// reward: a missing one may keep its value from the previous configuration.
class ChocolateBoxBonusRewardsConfig final : public Norvex::AbstractConfigRoot {
public:
    struct RewardItem {
        std::string reward;
        int32_t amount = 0;

        void FromObject(const Value &value);
    };

    std::vector<RewardItem> rewardItems;

    // Null for an index outside the list.
    const RewardItem *GetRewardItem(int32_t index) const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<ChocolateBoxBonusRewardsConfig> type);
};

}
