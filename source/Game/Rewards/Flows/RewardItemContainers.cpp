/*
 * Sorts a list of rewards into rows and draws them. The controller's Initialize empties the rows,
 * hands each reward to the row that FindRow picks, and only then lets the rows compare quantities
 * and draw. Within a row, activeCount is the number of places taken: items before it belong to the
 * current list, and those after it are hidden and may hold data from an earlier one.
 */
#include "Game/Rewards/Flows/RewardItemContainers.h"

#include "Game/Player/Boosters.h"
#include "Game/Rewards/RewardFormatter.h"

#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::RewardModel;

// --- A row ---

void RewardItemContainer::Initialize() {
    for (const Ref<RewardItem> &item : rewardItems)
        item->Host()->SetActive(false);
    if (containerLabelObject)
        containerLabelObject->SetActive(false);
    activeCount = 0;
}

void RewardItemContainer::SetupRewardItem(const RewardModel &reward) {
    if (activeCount >= rewardItems.size())
        return;
    const std::shared_ptr<RewardModel> generated =
        Norvex::ServiceRef<Norvex::IRewardService>()->Generate(reward.Key, reward.Quantity, true);
    // The place is taken even if nothing was generated. Its old data is then cleared, and
    // UpdateView hides its parts.
    RewardItem &item = *rewardItems[activeCount++];
    item.Host()->SetActive(true);
    item.ShowX = true;
    if (!generated)
        return item.Setup(nullptr);
    // Keeps the reward's own data, which says which costume or airship it is.
    if (generated->Key == reward.Key && reward.Data)
        generated->Data = reward.Data;
    item.Setup(*generated);
}

void RewardItemContainer::UpdateSameQuantities() {
    if (IsEmpty())
        return;
    const auto quantity = [&](size_t i) {
        const auto &reward = rewardItems[i]->RewardData();
        return reward ? reward->Quantity : 0;
    };
    // The shared label needs a reward in the first place to take its amount from. Quantities 3, 3,
    // 3 go on the label and the items show no amount; with 3, 3, 5 the label is hidden and each
    // item shows its own. A place without a reward counts as 0.
    bool isUniform = containerLabel && containerLabelObject && rewardItems[0]->RewardData();
    for (size_t i = 1; i < activeCount; ++i)
        isUniform = isUniform && quantity(i) == quantity(i - 1);
    if (containerLabelObject)
        containerLabelObject->SetActive(isUniform);
    if (isUniform)
        containerLabel->SetText(RewardFormatter::GetRewardAmount(*rewardItems[0]->RewardData(), true, false));
    for (size_t i = 0; i < activeCount; ++i)
        rewardItems[i]->UpdateView(!isUniform, RewardHolderView::RewardTextFormat::RewardFormatter);
}

void RewardItemContainer::Describe(TypeDescription<RewardItemContainer> type) {
    using Self = RewardItemContainer;
    type.Base<Component>().Fields<&Self::rewardItems, &Self::containerLabelObject, &Self::containerLabel>();
}
DESCRIBED_TYPE(RewardItemContainer, "Tarrowby.RewardItemContainer")

// --- All rows ---

void RewardItemContainersController::Initialize(const Norvex::RewardModels &rewards) {
    for (const Ref<RewardItemContainer> &row : rewardItemContainers) {
        row->Host()->SetActive(true);
        row->Initialize();
    }
    for (const RewardModel &reward : rewards) {
        // A reward for which no row is found is left out.
        if (RewardItemContainer *row = FindRow(reward))
            row->SetupRewardItem(reward);
    }
    // Runs after the last reward is placed, since one more could break a uniform row.
    for (const Ref<RewardItemContainer> &row : rewardItemContainers) {
        row->UpdateSameQuantities();
        row->Host()->SetActive(!row->IsEmpty());
    }
}

RewardItemContainer *RewardItemContainersController::FindRow(const RewardModel &reward) const {
    std::optional<int32_t> row = TryParseRewardDataContainer(reward, CONTAINER_UPPER);
    if (!row)
        row = TryParseRewardDataContainer(reward, CONTAINER_LOWER);
    if (!row && useDefaultRewardContainers)
        row = TryGetDefaultRewardDataContainer(reward);
    // A default index isn't clamped as a named one is. With two rows, an unlimited booster has the
    // default 2 and finds no row, while a reward naming row 2 goes into row 1.
    return row && *row < int32_t(rewardItemContainers.size()) ? rewardItemContainers[*row].Get() : nullptr;
}

std::optional<int32_t> RewardItemContainersController::TryParseRewardDataContainer(const RewardModel &reward,
                                                                                   std::string_view key) const {
    const Value *named = reward.FindData(key);
    const auto row = named ? TryParse<int32_t>(Convert<std::string>(*named)) : std::nullopt;
    // Without rows the upper bound below would be -1, under the lower one, which std::clamp
    // doesn't allow. With three rows, -4 becomes 0 and 9 becomes 2.
    if (!row || rewardItemContainers.empty())
        return {};
    return std::clamp(*row, 0, int32_t(rewardItemContainers.size()) - 1);
}

std::optional<int32_t> RewardItemContainersController::TryGetDefaultRewardDataContainer(const RewardModel &reward) {
    if (Boosters::IsPreGameBooster(reward.Key))
        return 0;
    if (Boosters::IsInGameBooster(reward.Key))
        return 1;
    if (Boosters::IsUnlimitedRewardBooster(reward.Key))
        return 2;
    return {};
}

void RewardItemContainersController::Describe(TypeDescription<RewardItemContainersController> type) {
    using Self = RewardItemContainersController;
    type.Base<Component>().Fields<&Self::useDefaultRewardContainers, &Self::rewardItemContainers>();
}
DESCRIBED_TYPE(RewardItemContainersController, "Tarrowby.RewardItemContainersController")

}
