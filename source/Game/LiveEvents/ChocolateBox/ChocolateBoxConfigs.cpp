/*
 * Reads the two Chocolate Box lists from configuration values: the rail with the content of each
 * box, and the pool of bonus rewards. The getters turn a bad index into null, so callers can pass
 * one without checking it first.
 */
#include "Game/LiveEvents/ChocolateBox/ChocolateBoxConfigs.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"

namespace Tarrowby {

using namespace Norvex;

void ChocolateBoxRailConfig::RailItem::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("order", order, As::ConvertedText)
        .Read("eventId", eventId, As::ConvertedText)
        .Read("color", color, As::ConvertedText)
        .Read("reward", reward, As::ConvertedText)
        .Read("amount", amount);
}

void ChocolateBoxRailConfig::FromObject(const Value &value) { ConfigReader(value).Read("railItems", railItems); }

const ChocolateBoxRailConfig::RailItem *ChocolateBoxRailConfig::GetRailItem(int32_t index) const {
    // The pointer leads into the list, so it must not be kept when the list is read or replaced
    // again.
    return index >= 0 && index < std::ssize(railItems) ? &railItems[index] : nullptr;
}

void ChocolateBoxBonusRewardsConfig::RewardItem::FromObject(const Value &value) {
    ConfigReader(value).Read("reward", reward, As::ConvertedText).Read("amount", amount);
}

void ChocolateBoxBonusRewardsConfig::FromObject(const Value &value) {
    std::vector<Value> items;
    ConfigReader(value).Read("rewardItems", items);
    // A list of another length starts from fresh items, while one of the same length is read over
    // the old ones. With 3 rewards held, 4 new ones replace them all, but 3 new ones overwrite
    // them field by field. An empty list leaves the old rewards as they are.
    if (!items.empty() && items.size() != rewardItems.size())
        rewardItems.assign(items.size(), {});
    for (size_t index = 0; index < items.size(); ++index)
        rewardItems[index].FromObject(items[index]);
}

const ChocolateBoxBonusRewardsConfig::RewardItem *ChocolateBoxBonusRewardsConfig::GetRewardItem(int32_t index) const {
    return index >= 0 && index < std::ssize(rewardItems) ? &rewardItems[index] : nullptr;
}

void ChocolateBoxRailConfig::Describe(TypeDescription<ChocolateBoxRailConfig> type) {
    type.Mark(ConfigRootAttribute{"chocolateBoxRail"});
}
DESCRIBED_TYPE(ChocolateBoxRailConfig, "Tarrowby.ChocolateBoxRailConfig")
DESCRIBED_TYPE(ConfigRootHandler<ChocolateBoxRailConfig>, "Tarrowby.ChocolateBoxRailConfigHandler")

void ChocolateBoxBonusRewardsConfig::Describe(TypeDescription<ChocolateBoxBonusRewardsConfig> type) {
    type.Mark(ConfigRootAttribute{"chocolateBoxBonusRewards"});
}
DESCRIBED_TYPE(ChocolateBoxBonusRewardsConfig, "Tarrowby.ChocolateBoxBonusRewardsConfig")
DESCRIBED_TYPE(ConfigRootHandler<ChocolateBoxBonusRewardsConfig>, "Tarrowby.ChocolateBoxBonusRewardsConfigHandler")

}
