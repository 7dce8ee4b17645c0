#pragma once

#include "Game/EventKit/Quests/StandardizedTasksQuestModel.h"

#include "Engine/Rewards/RewardModel.h"

namespace Norvex {
struct PurchaseSuccessEvent;
class IPurchasableItem;
}

namespace Tarrowby {

struct UnawaitedItemGranted;

// The Picnic Basket: a sale of one bundle, for which the buyer chooses some of the rewards from a shelf. It is offered
// to players who have looked at things for sale a few times without buying any.
class BuildABundleQuestModel final : public StubStandardizedQuestModel, public IUnderAgeSafe {
public:
    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;
    bool IsActive() const override { return StubStandardizedQuestModel::IsActive() && IsUnderAgeSafe(); }
    bool IsUnderAgeSafe() const override;

    std::string StoreItemID() const { return ConfigData<std::string>("StoreItemID", ""); }
    int32_t SelectableRewardCount() const { return ConfigData<int32_t>("SelectableRewardCount", 0); }
    List ShelfRewards() const { return ConfigData<List>("ShelfRewards", List()); }
    List StaticReward() const { return ConfigData<List>("StaticReward", List()); }
    int32_t SaleThreshold() const { return ConfigData<int32_t>("SaleThreshold", 1); }
    // The shown price as a percentage of the full price, indexed by the number of chosen rewards.
    std::vector<int32_t> DisplayedCostPercentValues() const;
    // What is always in the bundle, and what can be chosen.
    Norvex::RewardModels GetFixedRewards() const { return RewardsIn(StaticReward()); }
    Norvex::RewardModels GetSelectableRewards() const { return RewardsIn(ShelfRewards()); }

    // How often the player has looked at things for sale since the last purchase.
    int32_t ThresholdCount() const { return GetStateData<int32_t>("thresholdCount", 0); }
    void SetThresholdCount(int32_t count) { SetStateData("thresholdCount", count); }
    int32_t PurchaseCount() const { return GetVarsData<int32_t>("purchaseCount", 0); }
    void SetPurchaseCount(int32_t count) { SetVarsData("purchaseCount", count); }
    void SalePurchased();
    // Must be set while the popup waits for the store. The model then counts a paid bundle at once, so that the count
    // is saved together with the goods.
    void AwaitPurchase(bool awaits) { awaitsPurchase = awaits; }

    static void Describe(TypeDescription<BuildABundleQuestModel> type);

protected:
    void AddEventListeners() override;

private:
    static Norvex::RewardModels RewardsIn(const List &definitions);
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event);
    void OnPurchasableSeen();
    void OnUnawaitedItemGranted(UnawaitedItemGranted &event);
    // Whether the item is a bundle that a player could have filled in this sale. Its product id isn't enough to tell,
    // since other offers use the same product.
    bool IsBundle(const Norvex::IPurchasableItem *item) const;

    bool awaitsPurchase = false;
};

}
