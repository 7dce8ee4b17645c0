#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// The rewards along the rail of the chocolate box.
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

    // None outside the list.
    const RailItem *GetRailItem(int32_t index) const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<ChocolateBoxRailConfig> type);
};

// The prize pool of the rail. A list of the same length as before is read into the items that are there.
class ChocolateBoxBonusRewardsConfig final : public Norvex::AbstractConfigRoot {
public:
    struct RewardItem {
        std::string reward;
        int32_t amount = 0;

        void FromObject(const Value &value);
    };

    std::vector<RewardItem> rewardItems;

    // None outside the list.
    const RewardItem *GetRewardItem(int32_t index) const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<ChocolateBoxBonusRewardsConfig> type);
};

}
