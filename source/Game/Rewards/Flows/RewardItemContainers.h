#pragma once

#include "Game/Rewards/Flows/RewardItem.h"

namespace Tarrowby {

// A row of rewards. If all have the same quantity, one label shows it for the whole row.
class RewardItemContainer final : public Component {
public:
    bool IsEmpty() const { return activeCount == 0; }

    void Initialize();
    // Shows the reward in the next free place. Does nothing if the row is full.
    void SetupRewardItem(const Norvex::RewardModel &reward);
    void UpdateSameQuantities();

    static void Describe(TypeDescription<RewardItemContainer> type);

private:
    std::vector<Ref<RewardItem>> rewardItems;
    // Both may be null.
    Ref<SceneObject> containerLabelObject;
    Ref<Label> containerLabel;

    size_t activeCount = 0;
};

// Spreads rewards over rows: by the row that a reward names in its data, otherwise by the kind of booster.
class RewardItemContainersController final : public Component {
public:
    // The keys under which a reward's data may name its row.
    static constexpr std::string_view CONTAINER_UPPER = "Container";
    static constexpr std::string_view CONTAINER_LOWER = "container";

    // Fills the rows with the rewards, and hides rows that stay empty.
    void Initialize(const Norvex::RewardModels &rewards);
    // The index of the row that the reward's data names, or of the nearest one that exists. Empty if the data names no
    // row.
    std::optional<int32_t> TryParseRewardDataContainer(const Norvex::RewardModel &reward, std::string_view key) const;
    // The index of the row for this kind of reward: 0 for boosters chosen before a level, 1 for those used on the
    // board, 2 for unlimited ones. Empty for anything else.
    static std::optional<int32_t> TryGetDefaultRewardDataContainer(const Norvex::RewardModel &reward);

    static void Describe(TypeDescription<RewardItemContainersController> type);

private:
    RewardItemContainer *FindRow(const Norvex::RewardModel &reward) const;

    bool useDefaultRewardContainers = true;
    std::vector<Ref<RewardItemContainer>> rewardItemContainers;
};

}
