#pragma once

#include "Game/Rewards/Flows/RewardItem.h"

namespace Tarrowby {

// A row of rewards. Where there is the same number of each, one label says so for all.
class RewardItemContainer final : public Component {
public:
    bool IsEmpty() const { return activeCount == 0; }

    void Initialize();
    // The row takes no more than it has places.
    void SetupRewardItem(const Norvex::RewardModel &reward);
    void UpdateSameQuantities();

    static void Describe(TypeDescription<RewardItemContainer> type);

private:
    std::vector<Ref<RewardItem>> rewardItems;
    // Both may be none.
    Ref<SceneObject> containerLabelObject;
    Ref<Label> containerLabel;

    size_t activeCount = 0;
};

// Spreads rewards over rows: by the row that a reward names in its data, or else by the kind of booster.
class RewardItemContainersController final : public Component {
public:
    // What a reward's data calls its row.
    static constexpr std::string_view CONTAINER_UPPER = "Container";
    static constexpr std::string_view CONTAINER_LOWER = "container";

    // A row without rewards is hidden.
    void Initialize(const Norvex::RewardModels &rewards);
    // Always one of the rows; none for a reward that doesn't name one.
    std::optional<int32_t> TryParseRewardDataContainer(const Norvex::RewardModel &reward, std::string_view key) const;
    // Boosters for before a level, for the board, and for a time; none for anything else.
    static std::optional<int32_t> TryGetDefaultRewardDataContainer(const Norvex::RewardModel &reward);

    static void Describe(TypeDescription<RewardItemContainersController> type);

private:
    RewardItemContainer *FindRow(const Norvex::RewardModel &reward) const;

    bool useDefaultRewardContainers = true;
    std::vector<Ref<RewardItemContainer>> rewardItemContainers;
};

}
