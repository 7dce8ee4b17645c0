/*
 * Counts how often a player sees things for sale and how many bundles were bought. Events drive
 * both counts: a seen offer raises the first, any purchase sets it back to 0, and a bundle raises
 * the second. A bundle arrives either while the popup waits for the store or later, unawaited, and
 * IsBundle decides in both cases whether it belongs to this sale.
 */
#include "Game/LiveEvents/PicnicBasket/BuildABundleQuestModel.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/TrackedEvents.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/Store/StoreItem.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void BuildABundleQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                        QuestModelManager &questModelManager) {
    StubStandardizedQuestModel::Initialize(id, questManager, questModelManager);
    if (StoreItemID().empty())
        Services::GetLogger<BuildABundleQuestModel>().Error(
            "Error from BuildABundleQuestModel : Null or empty StoreItemID - Check for malformed config.");
}

// Both counts start again with each activation, so neither carries over from an earlier run.
void BuildABundleQuestModel::Activate() {
    StubStandardizedQuestModel::Activate();
    SetPurchaseCount(0);
    SetThresholdCount(0);
}

bool BuildABundleQuestModel::IsUnderAgeSafe() const {
    return ConfigData<bool>("underAgeSafe", false) || !IAgeGateService::IsKnownToBeUnderAge();
}

void BuildABundleQuestModel::AddEventListeners() {
    StubStandardizedQuestModel::AddEventListeners();
    handlers.Add<PurchaseSuccessEvent>(this, &BuildABundleQuestModel::OnPurchaseSuccess);
    handlers.Add<PurchasableUiSeenEvent>(this, &BuildABundleQuestModel::OnPurchasableSeen);
    handlers.Add<UnawaitedItemGranted>(this, &BuildABundleQuestModel::OnUnawaitedItemGranted);
}
// IsActive includes the age check, so nothing is counted for a player whom the sale is kept from.
void BuildABundleQuestModel::OnPurchasableSeen() {
    if (IsActive())
        SetThresholdCount(ThresholdCount() + 1);
}

void BuildABundleQuestModel::OnPurchaseSuccess(PurchaseSuccessEvent &event) {
    SetThresholdCount(0);
    if (awaitsPurchase && IsBundle(event.storeItem.get()))
        SetPurchaseCount(PurchaseCount() + 1);
}
// Counts a bundle that was granted late, such as after a restart. Stops waiting for it, so that it isn't counted twice.
void BuildABundleQuestModel::OnUnawaitedItemGranted(UnawaitedItemGranted &event) {
    if (State() != QuestModelState::InProgress || !IsBundle(event.Item.get()))
        return;
    awaitsPurchase = false;
    SalePurchased();
}
// The order matters: the fixed rewards come first, as configured, then exactly
// SelectableRewardCount chosen ones. With A and B fixed and a count of 2, the item A, B, C, D
// matches if C and D are on the shelf with the same quantities. The same shelf reward may appear
// twice.
bool BuildABundleQuestModel::IsBundle(const IPurchasableItem *item) const {
    if (!item || item->ProductId != StoreItemID())
        return false;
    const RewardModels &rewards = item->Rewards;
    const auto isSame = [](const RewardModel &one, const RewardModel &other) {
        return one.Key == other.Key && one.Quantity == other.Quantity;
    };
    const RewardModels always = GetFixedRewards(), shelf = GetSelectableRewards();
    const auto [chosen, rest] = std::ranges::mismatch(rewards, always, isSame);
    return rest == always.end() && rewards.end() - chosen == SelectableRewardCount() &&
           std::all_of(chosen, rewards.end(), [&](const RewardModel &reward) {
               return std::ranges::any_of(shelf, [&](const RewardModel &other) { return isSame(reward, other); });
           });
}

// The count is stored before the check, so that the check can see it.
void BuildABundleQuestModel::SalePurchased() {
    SetPurchaseCount(PurchaseCount() + 1);
    ServiceRef<QuestStateController>()->Check();
}

std::vector<int32_t> BuildABundleQuestModel::DisplayedCostPercentValues() const {
    std::vector<int32_t> values;
    // An entry that can't be converted becomes 100 instead of being dropped, since positions
    // matter: 100, bad, 60 gives 100, 100, 60.
    for (const Value &percent : ConfigData<List>("DisplayedCostPercentValues", List()))
        values.push_back(TryConvert<int32_t>(percent).value_or(100));
    return values;
}
RewardModels BuildABundleQuestModel::RewardsIn(const List &definitions) {
    RewardModels rewards;
    // A definition that isn't a dictionary still leaves a default reward, so the result is as long
    // as the list.
    for (const Value &definition : definitions)
        if (RewardModel &reward = rewards.emplace_back(); definition.IsDictionary())
            reward.FromObject(definition);
    return rewards;
}

void BuildABundleQuestModel::Describe(TypeDescription<BuildABundleQuestModel> type) {
    type.Base<StubStandardizedQuestModel>().Mark(
        EventSettings()
            .Has<bool>("underAgeSafe")
            .Has<List>("DisplayedCostPercentValues", "ShelfRewards", "StaticReward")
            .Has<std::string>("StoreItemID")
            .Has<int32_t>("SelectableRewardCount", "SaleThreshold"));
}
DESCRIBED_TYPE(BuildABundleQuestModel, "Tarrowby.BuildABundleQuestModel")

}
