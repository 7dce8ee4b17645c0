/*
 * Copies items that are for sale, and converts them to and from the stored form. The rewards are
 * copied deeply, so that later changes to the catalogue don't reach an item that was already
 * bought.
 */
#include "Engine/Store/StoreItem.h"

#include "Foundation/Describe.h"

namespace Norvex {

void StoreItem::SetRewards(const RewardModels &rewards) {
    RewardModels sealedRewards;
    for (const RewardModel &reward : rewards)
        sealedRewards.push_back(SealedRewardModel(reward));
    Rewards = std::move(sealedRewards);
}

std::shared_ptr<StoreItem> StoreItem::Clone() const {
    // The copy constructor alone might leave reward data shared with this item, so the rewards are
    // set once more as sealed copies.
    auto clone = std::make_shared<StoreItem>(*this);
    clone->SetRewards(Rewards);
    return clone;
}

void StoreItem::FromObject(const Value &value) {
    const ConfigReader reader(value);
    reader.Read("productId", ProductId)
        .Read("sku", Sku)
        .Read("productType", ProductType)
        .Read("bundleID", BundleID)
        .Read("rewards", Rewards);
    // If the entry is missing or isn't a dictionary, GameDetails keeps its value, which is null
    // for a new item.
    if (const Value *details = reader.Find("gameDetails"); details && details->IsDictionary())
        GameDetails = details->Clone().AsDictionary();
}

std::optional<std::string> StoreItem::CampaignPurchase() const {
    if (!GameDetails)
        return std::nullopt;
    const Value *id = GameDetails.Find(CAMPAIGN_PURCHASE);
    // Details such as {"title": "Gems"} without an id give an empty text, while null details give
    // no value at all.
    return id && id->IsText() ? std::string(id->AsText()) : "";
}

Dictionary StoreItem::ToObject() const {
    List rewards;
    for (const RewardModel &reward : Rewards)
        rewards.Add(Dictionary{{"key", reward.Key}, {"quantity", reward.Quantity}, {"data", reward.Data}});
    return {{"productId", ProductId}, {"sku", Sku},         {"productType", int32_t(ProductType)},
            {"bundleID", BundleID},   {"rewards", rewards}, {"gameDetails", GameDetails}};
}

void ScriptablePurchasableItem::Describe(TypeDescription<ScriptablePurchasableItem> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(ScriptablePurchasableItem, "Norvex.ScriptablePurchasableItem")

}
